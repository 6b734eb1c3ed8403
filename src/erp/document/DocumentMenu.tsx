import MenuItem from '@mui/material/MenuItem'
import { useT } from '../../i18n/texts.ts'
import { MoreActionsMenu } from '../../masks/MoreActionsMenu.tsx'
import { SettingsIcon } from '../../ui/icons.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { useDraftCopy } from './draft.tsx'
import { ErpSettings } from './ErpSettings.tsx'

/** What is done more rarely with a document. */
export function DocumentMenu() {
  const t = useT()
  const { kind } = useDraftCopy()
  const openOverlay = useOpenOverlay()
  return (
    <MoreActionsMenu>
      <MenuItem onClick={() => openOverlay({ view: <ErpSettings kind={kind} /> })}>
        <SettingsIcon size={20} />
        {t('MASK.SETTINGS')}
      </MenuItem>
    </MoreActionsMenu>
  )
}
