import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { InboundInvoiceSettingsView } from './InboundInvoiceSettingsView.tsx'

/** What is done more rarely with an invoice. */
export const InvoiceMenu = () => (
  <MoreActionsMenu>
    <SettingsMenuItem view={<InboundInvoiceSettingsView />} />
  </MoreActionsMenu>
)
