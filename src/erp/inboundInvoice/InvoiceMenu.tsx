import MenuItem from '@mui/material/MenuItem'
import { useT } from '../../i18n/texts.ts'
import { MoreActionsMenu } from '../../masks/MoreActionsMenu.tsx'
import { SettingsIcon } from '../../ui/icons.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { InboundInvoiceSettingsView } from './InboundInvoiceSettingsView.tsx'

/** What is done more rarely with an invoice. */
export function InvoiceMenu() {
  const t = useT()
  const openOverlay = useOpenOverlay()
  return (
    <MoreActionsMenu>
      <MenuItem onClick={() => openOverlay({ view: <InboundInvoiceSettingsView /> })}>
        <SettingsIcon size={20} />
        {t('MASK.SETTINGS')}
      </MenuItem>
    </MoreActionsMenu>
  )
}
