import { DateTime } from 'luxon'
import { asDay, formatDateTime } from '../../i18n/dates.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { type TextKey, t, textOf } from '../../i18n/texts.ts'

/** The labels of fields that have no text under the server's name. */
const changedFields: Partial<Record<string, TextKey>> = {
  // Any record
  Titel: 'COMMON.TITLE',
  Name: 'COMMON.NAME',
  Nummer: 'COMMON.NUMBER',
  Art: 'COMMON.KIND',
  Datum: 'COMMON.DATE',
  Notiz: 'COMMON.NOTE',
  NotizText: 'COMMON.NOTE',
  NotizHtml: 'COMMON.NOTE',
  Beschreibung: 'INPUTS.DESCRIPTION',
  BenutzerCode: 'FIELDS.user_task',
  BCode: 'COMMON.RESPONSIBLE',
  AnsprechpCode: 'COMMON.CONTACT',
  GrCode: 'COMMON.GROUP',
  ObjGrCode: 'COMMON.GROUP',
  ThemaCode: 'COMMON.CATEGORY',
  StatusCode: 'COMMON.STATUS',
  FarbenCode: 'COMMON.STATUS',
  ProjektePlanungCode: 'FIELDS.projectProcess',
  ProjektPlanungCode: 'FIELDS.projectProcess',
  ProjektVorgangCode: 'FIELDS.projectProcess',
  ProjectProcessId: 'FIELDS.projectProcess',
  BZObjMemberCode: 'COMMON.CONTRACT',
  PositionCode: 'COMMON.POSITION',
  LieferscheinCode: 'COMMON.DELIVERYNOTE',
  Bruttowert: 'COMMON.GROSS',
  Kopftext: 'MASK.HEADER_TEXT',
  RtfKopftext: 'MASK.HEADER_TEXT',
  Schlusstext: 'MASK.CLOSING_TEXT',
  RtfSchlusstext: 'MASK.CLOSING_TEXT',

  // Activities and appointments
  Enddatum: 'INPUTS.DUE',
  ErinnernDate: 'INPUTS.REMIND',
  Erinnern: 'COMMON.REMINDER',
  Erinnerung: 'COMMON.REMINDER',
  Stunden: 'FIELDS.timeRequired',
  Zeitbedarf: 'FIELDS.timeRequired',
  TimeRequired: 'FIELDS.timeRequired',
  BeginTime: 'INPUTS.START',
  EndTime: 'INPUTS.END',
  DatumVon: 'INPUTS.START',
  DatumBis: 'INPUTS.END',
  Ganztags: 'COMMON.WHOLEDAYEVENT',
  Privat: 'COMMON.PRIVATE_APPOINTMENT',
  Ort: 'COMMON.CITY',

  // Tickets and opportunities
  Status2: 'COMMON.STATUS2',
  Bearbeiter1Code: 'COMMON.EDITOR',
  Bearbeiter2Code: 'COMMON.EDITOR2',
  TicketArtCode: 'COMMON.KIND',
  Kategorie1Code: 'Entity.History_Change.TicketKategorie1',
  Kategorie2Code: 'Entity.History_Change.TicketKategorie2',
  Ertrag: 'INPUTS.PROFIT',
  Zeitverbrauch: 'FIELDS.timeUsage',
  BCode2: 'INPUTS.RESPONSIBLE_PERSON_2',
  DatumEntscheidung: 'COMMON.DECISION_DATE',
  DatumNaechsteBewertung: 'COMMON.NEXT_REVIEW',
  ErwarteteKosten: 'COMMON.EXPECTED_COST',
  WertAuftrag: 'COMMON.ORDER_VALUE',
  Mitbewerber: 'COMMON.COMPETITORS',
  Tendenz: 'COMMON.TENDENCY',

  // Companies, contacts and projects
  Firma1: 'INPUTS.FIRM',
  Firma2: 'INPUTS.FIRM',
  Firma3: 'INPUTS.FIRM',
  Privatkunde: 'COMMON.PRIVATE_PERSON',
  PLZPostfach: 'INPUTS.POST_CODE_OF_POST_OFFICE_BOX',
  OrtPostfach: 'INPUTS.POST_OFFICE_BOX_LOCATION',
  Postfach: 'INPUTS.POST_OFFICE_BOX',
  AnredeCode: 'INPUTS.SALUTATION',
  Briefanrede: 'INPUTS.LETTER_SALUTATION',
  BriefAnrede: 'INPUTS.LETTER_SALUTATION',
  Vorname: 'INPUTS.NAME',
  Titelerweiterung: 'INPUTS.TITLE_EXTENSION',
  Entlassen: 'INPUTS.CONTACT_HAS_LEFT',
  Hauptansprechpartner: 'INPUTS.COMPANY_MAIN_CONTACT',
  Adresserweiterung: 'INPUTS.ADDRESS_EXTENSION',
  AdressErweiterung: 'INPUTS.ADDRESS_EXTENSION',
  Namenserweiterung: 'INPUTS.NAME_EXTENSION',
  Geburtsdatum: 'INPUTS.BIRTH_DATE',
  Funktion: 'INPUTS.FUNCTION',
  AbteilungCode: 'INPUTS.DEPARTMENT',
  Strasse: 'COMMON.STREET',
  Plz: 'INPUTS.POSTAL_CODE',
  Staat: 'INPUTS.COUNTRY',
  Telefon: 'INPUTS.PHONE',
  Telefon2: 'INPUTS.FURTHER_PHONE',
  Telefon3: 'INPUTS.ADDITIONAL',
  TelefonPrivat: 'INPUTS.PHONE_AND_EXTENSION_NUMBERS',
  Telefax: 'INPUTS.FAX',
  FaxPrivat: 'INPUTS.FAX',
  Mobilfunk: 'INPUTS.MOBILE',
  MobilPrivat: 'INPUTS.MOBILE',
  EMail: 'INPUTS.EMAIL',
  EMailPrivat: 'INPUTS.EMAIL',
  EMail2: 'INPUTS.FURTHER_EMAILS',
  RechnungsadresseEMail: 'INPUTS.EMAIL_FOR_INVOICES',
  InterNet: 'INPUTS.WEB',
  SprachCode: 'COMMON.LANGUAGE',
  WaehrungCode: 'INPUTS.CURRENCY',
  Kundennr: 'COMMON.EXTERNAL_NUMBER',
  Kreditlimit: 'INPUTS.CREDIT_LIMIT',
  Rabattvorschlag: 'INPUTS.DISCOUNT_PROPOSAL',
  Zahlungsfrist: 'INPUTS.NET_PAYMENT_DUE_AFTER',
  Skonto: 'INPUTS.DISCOUNT_VALUE',
  Skontofrist: 'INPUTS.DISCOUNT',
  Skonto2: 'INPUTS.DISCOUNT_VALUE',
  Skonto2Frist: 'INPUTS.DISCOUNT_2',
  ZahlungsCode: 'COMMON.PAYMENT_KIND',
  LieferungsArtCode: 'INPUTS.DELIVERY_KIND',
  NebenAdrCode1: 'INPUTS.INVOICE_ADDRESS',
  NebenAdrCode2: 'INPUTS.DELIVERY_ADDRESS',
  VertreterCode: 'INPUTS.COMISSIONER',
  Provision: 'INPUTS.COMMISSION',
  Konzernkennzeichen: 'INPUTS.GROUP_INDICATOR',
  Bruttorechnung: 'INPUTS.NO_VAT',
  Mahntoleranz: 'INPUTS.DUNNING_TOLERANCE',
  Mahnsperre: 'INPUTS.DUNNING_BLOCK',
  USTIDNR: 'INPUTS.VAT_ID',
  Etat: 'INPUTS.BUDGET',
  ProjektArtCode: 'COMMON.KIND',
  ProjektStatusCode: 'COMMON.STATUS',
  ProjektLeiterInternCode: 'COMMON.PROJECT_MANAGER_INTERNAL',
  AnfangDatum: 'COMMON.EVENT_START',
  EndeDatum: 'COMMON.EVENT_END',
}

/** The label of a field by the server's name; undefined if there is none. */
export function fieldName(serverName: string, entity?: string) {
  if (entity === 'task' && serverName === 'Datum') return t('INPUTS.START')
  const text = changedFields[serverName]
  return textOf('Entity.History_Change', serverName) ?? (text && t(text))
}

/** These fields contain the id of a user. */
export const colleagueFields = [
  'BenutzerCode',
  'BCode',
  'BCode2',
  'Bearbeiter1Code',
  'Bearbeiter2Code',
  'ProjektLeiterInternCode',
]

/**
 * The fields that contain numbers, with their least decimals. Amounts have two; their currency is that of the record,
 * which the history does not contain.
 */
const numberFields: Partial<Record<string, number>> = {
  Bruttowert: 2,
  Ertrag: 2,
  ErwarteteKosten: 2,
  Etat: 2,
  Kreditlimit: 2,
  Summe: 2,
  Wert: 2,
  WertAuftrag: 2,
  Rabattvorschlag: 0,
  Skonto: 0,
  Skonto2: 0,
  Provision: 0,
  Stunden: 0,
  TimeRequired: 0,
  Zeitbedarf: 0,
}

/** The server's format of times. */
const MOMENT = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:?\d\d)?$/

/** Whether the forms show only the day, although it is stored with a time. */
const isDayField = (serverName: string, entity?: string) =>
  ['Wiedervorlage', 'DatumEntscheidung', 'DatumNaechsteBewertung'].includes(serverName) ||
  (entity === 'task' && serverName === 'Datum')

/** The tendency of an opportunity. */
const tendencies: Partial<Record<string, string>> = { UP: '↗', DEFAULT: '→', DOWN: '↘' }

const priorities: readonly TextKey[] = ['COMMON.LOW', 'COMMON.NORMAL', 'COMMON.HIGH']

/** Tickets have the priorities from -1 to 1, tasks from 10 to 12. */
function priorityText(value: string, entity?: string) {
  const text = priorities[Number(value) + (entity === 'ticket' ? 1 : -10)]
  return text && t(text)
}

/** The text of a stored value. */
export function readable(value: string, serverName: string, entity?: string) {
  if (serverName === 'Prioritaet') return priorityText(value, entity) ?? value
  const minimum = numberFields[serverName]
  if (minimum !== undefined && /^-?\d+(\.\d+)?$/.test(value)) return formatNumber(Number(value), { minimum })
  if (MOMENT.test(value)) {
    const date = asDay(DateTime.fromISO(value))
    const isDay = isDayField(serverName, entity) || +date === +date.startOf('day')
    return formatDateTime(date, isDay ? 'DATE_SIMPLE_2YEAR' : 'DATE_TIME_SIMPLE') || value
  }
  if (/^(true|false)$/i.test(value)) return t(/^t/i.test(value) ? 'COMMON.YES' : 'COMMON.NO')
  // The server sends "In Bearbeitung" for IN_BEARBEITUNG.
  const status = serverName === 'Status' && textOf('TASK_STATUS', value.toUpperCase().replaceAll(' ', '_'))
  return status || (tendencies[value] ?? value)
}
