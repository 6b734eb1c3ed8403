import { Mail } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useReadRecords } from '../../data/readRecords.ts'
import { fixWholeDayAppointmentDates } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { buildAppointmentEmailParams } from '../../masks/email/appointmentEmail.ts'
import { EmailTemplateButtonProvider, useEmailTemplateButton } from '../../masks/email/EmailTemplateButton.tsx'
import type { CustomAction } from '../../tables/view/types.ts'
import { useDialogs } from '../../ui/dialogs.tsx'
import { useScreens } from '../../ui/screens.tsx'

/** Tells those who take part in the selected appointment about it. */
export function useAppointmentEmail(): CustomAction[] {
  const t = useT()
  const { open, close } = useDialogs()
  const hasMails = !!useScreens().masks.eMail
  if (!hasMails) return []
  return [
    {
      actionKey: 'EMAIL_FROM_APPOINTMENT',
      IconComponent: Mail,
      title: t('COMMON.EMAIL'),
      mode: 'Edit',
      sections: ['mobile', 'preview'],
      handler: (id: number, { currentTarget }) => {
        const { id: email } = open(AppointmentEmail, {
          id,
          anchor: currentTarget as HTMLElement,
          onStarted: () => close(email),
        })
      },
    },
  ]
}

interface Props {
  open: boolean
  id: number
  anchor: HTMLElement
  onStarted: () => void
}

/** Neither the list nor its preview knows all that the mail says. */
const person = { id: null, displayName: null, loginName: null, eMail: null } as const
const company = { id: null, name: null, eMail: null } as const
const companies = { customer: company, supplier: company } as const
const fields = {
  id: null,
  title: null,
  note: null,
  city: null,
  startDate: null,
  endDate: null,
  isWholeDay: null,
  fromAbsolute: null,
  toAbsolute: null,
  contract: { id: null, contractNumber: null },
  deliveryNote: { id: null, number: null },
  appointmentAttendeeList: [
    {
      id: null,
      businessPartnerType: null,
      user: person,
      ressource: person,
      contact: { id: null, displayName: null, eMail: null, businessPartnerType: null },
      businessPartner: { id: null, data: companies },
    },
  ],
} as const

function AppointmentEmail({ id, anchor, onStarted }: Props) {
  const read = useReadRecords()
  return (
    <EmailTemplateButtonProvider
      kind={['KEINE', 'APPOINTMENT_NOTIFICATION']}
      noTemplate
      getEmailParams={async () => {
        onStarted()
        const [appointment] = await read({
          untyped: true,
          entity: 'appointment',
          data: fields,
          filter: [{ id: { $eq: id } }],
        })
        return (
          appointment && {
            entityTemplate: { entity: 'appointment', id },
            params: buildAppointmentEmailParams(fixWholeDayAppointmentDates(appointment)),
          }
        )
      }}
    >
      <Begin anchor={anchor} />
    </EmailTemplateButtonProvider>
  )
}

/** The button was pressed before there was anything that heard it. */
function Begin({ anchor }: Pick<Props, 'anchor'>) {
  const { emailTempaltePickerFieldRef, onArrowClick } = useEmailTemplateButton()
  const begin = useEffectEvent(() => {
    emailTempaltePickerFieldRef.current = anchor
    onArrowClick()
  })
  useEffect(() => begin(), [])
  return null
}
