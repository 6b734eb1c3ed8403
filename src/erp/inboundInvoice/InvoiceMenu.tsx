/*
 * Offers the settings for incoming invoices as the one entry of the form's menu.
 */
import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { InboundInvoiceSettingsView } from './InboundInvoiceSettingsView.tsx'

export const InvoiceMenu = () => (
  <MoreActionsMenu>
    <SettingsMenuItem view={<InboundInvoiceSettingsView />} />
  </MoreActionsMenu>
)
