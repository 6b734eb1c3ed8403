import { Phone } from 'lucide-react'
import { type ReactNode, use } from 'react'
import { useFormContext } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { EmailTemplateButton, EmailTemplateButtonProvider } from '../../masks/email/EmailTemplateButton.tsx'
import { ticketEmail } from '../../masks/email/ticketEmail.ts'
import { useMask } from '../../masks/mask.tsx'
import { useIsDirty } from '../../masks/useIsDirty.ts'
import { useSave } from '../../masks/useSaveForm.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { useScreens } from '../../ui/screens.tsx'
import { ProjectTimeButton } from './ProjectTimeButton.tsx'
import { TicketContacts } from './TicketContacts.tsx'

/** Whoever works on a ticket calls and writes to those who wait for it. */
export function TicketActions({ children }: { children: ReactNode }) {
  const { isEditMode } = useMask()
  const hasTimes = !!useScreens().masks.timeTracking
  return (
    <>
      {isEditMode && <CallButton />}
      <EmailButton />
      {hasTimes && <ProjectTimeButton />}
      {children}
    </>
  )
}

function CallButton() {
  const t = useT()
  const { data = {} } = useMask()
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        icon={<Phone size={20} strokeWidth={1.75} aria-hidden />}
        tooltip={t('FILE_CONTACTS.CALL')}
        onClick={(event) => handleClick(event)}
      />
      {popover.open && <TicketContacts {...popover} ticket={data} />}
    </>
  )
}

function EmailButton() {
  const { value: senderAddress } = useSetting(SettingsCatalogue.defaultTicketSenderAddress())
  const { isCreateMode } = useMask()
  const { getValues } = useFormContext()
  const save = useSave()
  const isDirty = useIsDirty()
  const hasNewFiles = use(AttachmentsContext)?.fileListDirty
  return (
    <EmailTemplateButtonProvider
      kind={['TICKET']}
      mainKind="TICKET"
      // The mail speaks of a ticket that the server knows.
      getEmailParams={async () => {
        const ticket = isCreateMode || isDirty || hasNewFiles ? await save({ stay: true }) : getValues()
        return ticket && ticketEmail(ticket, senderAddress)
      }}
    >
      <EmailTemplateButton />
    </EmailTemplateButtonProvider>
  )
}
