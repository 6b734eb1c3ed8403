import MenuItem from '@mui/material/MenuItem'
import { useDataMutation } from '../../data/save.ts'
import { useT } from '../../i18n/texts.ts'
import { Menu } from '../../ui/layers/Menu.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'

interface Props {
  open: boolean
  onClose: () => void
  anchorEl: Element
  /** The address as it appears in the mail. */
  address: string
}

/** Hides all mails of a sender or of their domain, including future ones. */
export function BlockSenderPopover({ open, onClose, anchorEl, address }: Props) {
  const t = useT()
  const [save] = useDataMutation({ entity: 'incomingMailBlockedSender', responseData: { id: null } })
  const at = address.indexOf('@')
  const entry = (hidden: string) => (
    <MenuItem
      title={hidden}
      onClick={() => {
        onClose()
        void save({ address: hidden })
      }}
    >
      <span className={text.ellipsis}>{hidden}</span>
    </MenuItem>
  )
  return (
    <Menu open={open} onClose={onClose} anchorEl={anchorEl} slotProps={{ paper: { style: { maxWidth: '24rem' } } }}>
      <TitledDivider title={t('ASSIGN_INCOMING_EMAILS.BLOCK_SENDER_ADDRESS')} />
      {entry(address)}
      <TitledDivider title={t('ASSIGN_INCOMING_EMAILS.BLOCK_SENDER_DOMAIN')} />
      {entry(at < 0 ? address : address.slice(at))}
    </Menu>
  )
}
