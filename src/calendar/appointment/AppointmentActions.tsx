/*
 * Puts a notification button before the given actions, if the program has an e-mail mask. On use
 * it first makes sure that the appointment is stored, then builds the e-mail parameters from the
 * stored or unchanged values and links the mail to the appointment's id.
 */
import type { ReactNode } from 'react'
import { useFormContext } from 'react-hook-form'
import { fixWholeDayAppointmentDates } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { buildAppointmentEmailParams } from '../../masks/email/appointmentEmail.ts'
import { EmailTemplateButton, EmailTemplateButtonProvider } from '../../masks/email/EmailTemplateButton.tsx'
import { useMask, useMayEdit } from '../../masks/mask.tsx'
import { useIsChanged } from '../../masks/saving/useIsDirty.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useScreens } from '../../ui/screens/screens.tsx'

/** Adds a button beside the save button that informs the attendees by e-mail. */
export function AppointmentActions({ children }: { children: ReactNode }) {
  const hasMails = !!useScreens().masks.eMail
  return (
    <>
      {hasMails && <NotificationButton />}
      {children}
    </>
  )
}

function NotificationButton() {
  const t = useT()
  const { isCreateMode } = useMask()
  const mayEdit = useMayEdit()
  const { getValues } = useFormContext()
  const save = useSave()
  // An unchanged, stored appointment skips the save and takes its values from the form.
  const isChanged = useIsChanged()
  // In create mode the mail requires a save, so the button is disabled there without the right to
  // edit.
  return (
    <EmailTemplateButtonProvider
      kind={['APPOINTMENT_NOTIFICATION', 'KEINE']}
      mainKinds={['APPOINTMENT_NOTIFICATION']}
      noTemplate
      getEmailParams={async () => {
        // The mail needs a stored appointment, so this saves without closing the form.
        const appointment = isCreateMode || isChanged ? await save({ stay: true }) : getValues()
        // If `save` yields nothing, that empty result is passed on instead of parameters, as there
        // is no id to refer to.
        return (
          appointment && {
            entityTemplate: { entity: 'appointment', id: appointment.id },
            params: buildAppointmentEmailParams(fixWholeDayAppointmentDates(appointment)),
          }
        )
      }}
    >
      <EmailTemplateButton disabled={isCreateMode && !mayEdit} disableReason={t('RIGHTS.MISSING')} />
    </EmailTemplateButtonProvider>
  )
}
