import { useReadRecords } from '../../data/readRecords.ts'
import { fixWholeDayAppointmentDates } from '../../i18n/dates.ts'
import { buildAppointmentEmailParams } from '../../masks/email/appointmentEmail.ts'
import { useTemplateEmailAction } from '../../masks/email/useTemplateEmail.tsx'
import type { ListSelection } from '../../tables/defineList.ts'
import type { CustomAction } from '../../tables/view/types.ts'

const person = { id: null, displayName: null, loginName: null, eMail: null } as const
const company = { id: null, name: null, eMail: null } as const
const companies = { customer: company, supplier: company } as const
/** The fields of the appointment that the mail needs. The list and its preview do not load all of them. */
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

/** Sends a mail about the selected appointment to its attendees. */
export function useAppointmentEmail({ selected }: ListSelection): CustomAction[] {
  const read = useReadRecords()
  const action = useTemplateEmailAction(selected[0], {
    kind: ['KEINE', 'APPOINTMENT_NOTIFICATION'],
    noTemplate: true,
    getEmailParams: async ({ id }) => {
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
    },
  })
  return [{ ...action, sections: ['mobile', 'preview'] }]
}
