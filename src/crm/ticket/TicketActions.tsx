/*
 * Puts the ticket's actions into the mask header, followed by the children passed in. Which
 * buttons appear depends on the mask's mode and on the available screens. The email button first
 * makes sure that the ticket is stored, then builds the email from the record it got.
 */
import type { ReactNode } from 'react'
import { useFormContext } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { EmailTemplateButton, EmailTemplateButtonProvider } from '../../masks/email/EmailTemplateButton.tsx'
import { ticketEmail } from '../../masks/email/ticketEmail.ts'
import { useMask } from '../../masks/mask.tsx'
import { useIsChanged } from '../../masks/saving/useIsDirty.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { TicketCallButton } from '../../masks/ticketContacts/TicketCallButton.tsx'
import { useScreens } from '../../ui/screens/screens.tsx'
import { ProjectTimeButton } from './ProjectTimeButton.tsx'

/** The header buttons: call, send an email, book hours. */
export function TicketActions({ children }: { children: ReactNode }) {
  // `data` falls back to an empty object, so the code below can rely on an object.
  const { isEditMode, data = {} } = useMask()
  // Without a registered time tracking mask, the button would have nothing to open, so it is
  // hidden.
  const hasTimes = !!useScreens().masks.timeTracking
  return (
    <>
      {isEditMode && <TicketCallButton size="large" ticket={data} />}
      <EmailButton />
      {hasTimes && <ProjectTimeButton />}
      {children}
    </>
  )
}

function EmailButton() {
  const { value: senderAddress } = useSetting(SettingsCatalogue.defaultTicketSenderAddress())
  const { isCreateMode } = useMask()
  const { getValues } = useFormContext()
  const save = useSave()
  const isChanged = useIsChanged()
  return (
    <EmailTemplateButtonProvider
      kind={['TICKET']}
      mainKinds={['TICKET']}
      // Saves first, because the email refers to the stored ticket.
      getEmailParams={async () => {
        // A new or changed ticket is saved, and the saved record is used. An unchanged one needs
        // no request, so its form values are enough.
        const ticket = isCreateMode || isChanged ? await save({ stay: true }) : getValues()
        // If saving gives no ticket, that falsy value is returned and no email is built.
        return ticket && ticketEmail(ticket, senderAddress)
      }}
    >
      <EmailTemplateButton />
    </EmailTemplateButtonProvider>
  )
}
