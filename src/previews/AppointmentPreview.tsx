import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../data/request.ts'
import { fixWholeDayAppointmentDates, formatDateTime } from '../i18n/dates.ts'
import { InfoCard, InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import type { FormValues } from '../masks/record/values.ts'
import type { DataShape } from '../model/fields.ts'
import { SimpleEntityPicker } from '../pickers/SimpleEntityPicker.tsx'
import { appointmentRecord } from '../records/appointment.ts'
import { attendeeChanges } from '../records/attendees.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { person } from './parts.tsx'

const fields = {
  id: null,
  title: null,
  city: null,
  user: person,
  userId: null,
  appointmentState: { id: null, name: null },
  colorId: null,
  startDate: null,
  endDate: null,
  isWholeDay: null,
  fromAbsolute: null,
  toAbsolute: null,
  ...partnerWithContact,
  ...projectWithStep,
  appointmentAttendeeList: [
    {
      id: null,
      user: person,
      contact: person,
      ressource: person,
      businessPartner: { id: null, data: { customer: { id: null, name: null }, supplier: { id: null, name: null } } },
    },
  ],
  note: null,
} as const satisfies DataShape<'appointment'>

const { PickerField, BusinessPartnerPickerField, ProjectPickerField, InfoField, PreviewTextSection } = fieldsOf(fields)

const relations = ({ appointmentAttendeeList }: FormValues, stored: FormValues) =>
  appointmentAttendeeList && {
    appointmentAttendeeList: attendeeChanges(appointmentAttendeeList, stored.appointmentAttendeeList),
  }

export const AppointmentPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={appointmentRecord} fields={fields} title="title" relations={relations}>
    <InfoCards>
      <PickerField
        name="appointmentState"
        label="COMMON.STATUS"
        picker={<SimpleEntityPicker entity="appointmentState" />}
      />
      <Period />
      <InfoField name="city" label="INPUTS.PLACE" layout="full" />
      <BusinessPartnerPickerField name="businessPartner" layout="full" />
      <ProjectPickerField name="project" layout="full" />
      <InfoField name="appointmentAttendeeList" label="COMMON.PARTICIPANT" layout="full" text={attendeeNames} />
    </InfoCards>
    <PreviewTextSection name="note" />
    <PreviewHistory />
  </PreviewForm>
)

const periodFields = ['startDate', 'endDate', 'isWholeDay', 'fromAbsolute', 'toAbsolute'] as const

function Period() {
  const values = useWatch({ name: periodFields })
  const isCommon = values.every((value) => value !== undefined)
  const { startDate, endDate, isWholeDay } = fixWholeDayAppointmentDates(
    Object.fromEntries(periodFields.map((name, index) => [name, values[index]])),
  )
  return (
    <InfoCard label="COMMON.TIMESPAN">
      {isCommon ? formatDateTime(startDate, 'PERIOD', { periodEnd: endDate, isWholeDay }) : undefined}
    </InfoCard>
  )
}

/** Names each attendee once, even if they were invited both personally and with a group. */
function attendeeNames(attendees: AnyRecord[] | null) {
  const everybody = (attendees ?? []).map(({ user, contact, ressource, businessPartner }) => {
    const who: AnyRecord | undefined = user ?? contact ?? ressource ?? businessPartner?.data
    // The type is part of the key, because contacts of customers and suppliers can have the same id.
    return [`${who?.__typename} ${who?.businessPartnerType} ${who?.id}`, who?.displayName ?? who?.name] as const
  })
  return [...new Map(everybody).values()].filter(Boolean).join(', ')
}
