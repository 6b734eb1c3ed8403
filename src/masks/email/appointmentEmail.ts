/*
 * Turns an appointment into the text parameters of the e-mail form. The attendees are read twice:
 * once for the recipients and once for the names, which are listed by kind beside the formatted
 * period and the other placeholder values.
 */
import { DateTime } from 'luxon'
import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import type { ValuesOf } from '../record/values.ts'
import { getDefaultMailRecipients, type MailRecipient } from './recipients.ts'

type Appointment = ValuesOf<'appointment'>

/** The recipients of a mail about an appointment, and the values for the placeholders of its template. */
export function buildAppointmentEmailParams(appointment: Appointment) {
  // Without a list the recipients become "[]" and the three lists of names become empty texts.
  const attendees: AnyRecord[] = appointment.appointmentAttendeeList ?? []
  // Picks the property called `kind` from each attendee. Attendees of another kind yield an empty
  // array, which `flatMap` drops, so no stray commas appear.
  const namesOf = (kind: 'user' | 'contact' | 'ressource') =>
    attendees.flatMap(({ [kind]: one }) => nameOf(one)).join(', ')
  const { city, title, note, contract, deliveryNote } = appointment
  // `JSON.stringify` omits undefined values, so an appointment without a contract has no
  // `contractNumber` at all.
  const values = {
    date: periodText(appointment),
    city,
    title,
    note,
    participants: namesOf('user'),
    extern: namesOf('contact'),
    resources: namesOf('ressource'),
    contractNumber: contract?.contractNumber,
    deliveryNoteNumber: deliveryNote?.number,
  }
  return {
    receivers: JSON.stringify(attendees.flatMap((attendee) => recipientOf(attendee) ?? [])),
    processedMailTemplateArgs: JSON.stringify({
      textFieldCustom: [{ key: 'appointment', value: JSON.stringify(values) }],
    }),
  }
}

const nameOf = (one: AnyRecord | null | undefined) => (one ? [one.displayName ?? one.loginName ?? ''] : [])

/**
 * A user takes precedence. Otherwise the first default recipient of the remaining fields counts,
 * and undefined drops the attendee from the list.
 */
const recipientOf = ({ user, ...attendee }: AnyRecord): MailRecipient | undefined =>
  user ? { id: `Benutzer_${user.id}`, mailAddress: user.eMail } : getDefaultMailRecipients(attendee)?.[0]

/** For example "20.03.2026, 9:05 - 10:30 Uhr". */
function periodText({ startDate, endDate, isWholeDay }: Appointment) {
  // A missing end is parsed from an empty text, which gives an invalid date instead of an
  // exception.
  const [start, end] = [DateTime.fromISO(startDate), DateTime.fromISO(endDate ?? '')]
  const isOneDay = !end.isValid || start.hasSame(end, 'day')
  const day = 'dd.MM.yyyy'
  if (isWholeDay)
    return `${start.toFormat(day)}${isOneDay ? '' : ` - ${end.toFormat(day)}`}, ${t('COMMON.WHOLEDAYEVENT')}`
  // An end on the same day adds " - 10:30", one on the next day " - 21.03.2026, 10:30", and an
  // invalid one nothing.
  const until = end.isValid ? ` - ${end.toFormat(isOneDay ? 'H:mm' : `${day}, H:mm`)}` : ''
  return `${start.toFormat(`${day}, H:mm`)}${until} ${t('COMMON.CLOCK')}`
}
