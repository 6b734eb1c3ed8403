import { sortedByName } from '../../i18n/sorting.ts'
import { findText } from '../../i18n/texts.ts'
import { invariant } from '../../lib/invariant.ts'
import { MAIL_FONT } from './emailHtml.ts'

/**
 * Text marks, which the server replaces with values of a record. The key, with the prefix "TEXTMARK.", is the text key
 * of the label. The value is the server's name of the field, or a group with further text marks.
 */
interface Group {
  [id: string]: string | Group
}

const erp = {
  PROJECT: {
    PROJECT_DESCRIPTION: 'projekt.name',
    PROJECT_NUMBER: 'projekt.nummer',
  },
  USER: {
    USER_DEPARTMENT: 'benutzer.abteilung',
    USER_EMAIL: 'benutzer.eMail',
    USER_FUNCTION: 'benutzer.funktion',
    USER_MOBILE: 'benutzer.mobil',
    USER_PHONE: 'benutzer.telefon',
    USER_FAX: 'benutzer.fax',
    USER_TITLE: 'benutzer.titel',
    USER_FIRSTNAME: 'benutzer.vorname',
    USER_LASTNAME: 'benutzer.nachname',
    USER_SHORTNAME: 'benutzer.zeichen',
    USER_DISPLAYNAME: 'benutzer.anzeigename',
  },
  CONTACT: {
    CONTACT_SALUTATION: 'Anrede',
    CONTACT_STREET: 'ansprechpartner.strasse',
    CONTACT_DISPLAYNAME: 'ansprechpartner.anzeigename',
  },
} satisfies Group

const email = {
  ...erp,
  TICKET: {
    TICKET_NUMBER: 'ticket.nummer',
    TICKET_TITLE: 'ticket.titel',
    TICKET_PROBLEMDESCRIPTION: 'ticket.problembeschreibung',
    TICKET_SOLUTION: 'ticket.loesungsText',
  },
  APPOINTMENT: {
    APPOINTMENT_DATE: 'appointment.date',
    APPOINTMENT_LOCATION: 'appointment.city',
    APPOINTMENT_SUBJECT: 'appointment.title',
    APPOINTMENT_NOTE: 'appointment.note',
    APPOINTMENT_ORDER_NUMBER: 'appointment.contractNumber',
    APPOINTMENT_DELIVERY_NOTE_NUMBER: 'appointment.deliveryNoteNumber',
    APPOINTMENT_PARTICIPANTS: 'appointment.participants',
    APPOINTMENT_RESOURCES: 'appointment.resources',
    APPOINTMENT_EXTERN: 'appointment.extern',
  },
} satisfies Group

const letter = {
  LETTER: {
    LETTER_SUBJECT: 'Betreff',
    LETTER_NOTE: 'Notiz',
    LETTER_DATE_HEAD: {
      LETTER_DATE: 'Datum',
      LETTER_DATE_LONG: 'DatumLang',
      LETTER_LOCALDATE_1: 'localdate1',
      LETTER_LOCALDATE_2: 'localdate2',
      LETTER_LOCALDATE_3: 'localdate3',
      LETTER_LOCALDATE_4: 'localdate4',
    },
    LETTER_FILENAME: 'Dateiname',
    LETTER_USER_SIGN: 'Zeichen',
  },
  PROJECT: {
    PROJECT_NAME: 'Projektname',
    PROJECT_NUMBER: 'Projektnummer',
    PROJECT_NOTE: 'projektnotiz',
    PROJECT_RESPONSIBLE_EXTERNAL: 'ProjectResponsibleExtern',
    PROJECT_KIND: 'Projektart',
    PROJECT_DATE: {
      PROJECT_START_DATE_INNER: 'ProjektAnfangDatum',
      PROJECT_END_DATE_INNER: 'ProjektEndeDatum',
      PROJECT_START_DATE_OUTER: 'ProjektDatum',
      PROJECT_END_DATE_OUTER: 'ProjektBisDatum',
      PROJECT_START_DATE_INNER_YEAR: 'ProjektAnfangDatumJahr',
      PROJECT_END_DATE_INNER_YEAR: 'ProjektEndeDatumJahr',
      PROJECT_START_DATE_OUTER_YEAR: 'ProjektDatumJahr',
      PROJECT_END_DATE_OUTER_YEAR: 'ProjektBisDatumJahr',
    },
    PROJECT_LEADER_INTERNAL: 'ProjektLeiterIntern',
    PROJECT_LEADER_EXTERNAL: 'ProjektLeiterExtern',
    PROJECT_RESPONSIBLE_INTERNAL: 'ProjectResponsibleIntern',
    PROJECT_SUPPLIER: {
      PROJECT_SUPPLIER_NAME: 'ProjektLieferantName',
      PROJECT_SUPPLIER_NUMBER: 'Projektlieferantnummer',
      PROJECT_SUPPLIER_CITY: 'ProjektlieferantOrt',
      PROJECT_SUPPLIER_STREET: 'projektlieferantstraße',
      PROJECT_SUPPLIER_PLZ: 'projektlieferantplz',
      PROJECT_SUPPLIER_GROUP: 'projektlieferantgruppe',
      PROJECT_SUPPLIER_POSTAL_BOX: 'projektlieferantpostfach',
      PROJECT_SUPPLIER_POSTAL_BOX_CITY: 'projektlieferantpostfachort',
      PROJECT_SUPPLIER_POSTAL_BOX_PLZ: 'projektlieferantpostfachplz',
    },
    PROJECT_CUSTOMER: {
      PROJECT_CUSTOMER_NAME: 'Projektkundenname',
      PROJECT_CUSTOMER_NUMBER: 'Projektkundennummer',
      PROJECT_CUSTOMER_CITY: 'Projektkundenort',
      PROJECT_CUSTOMER_STREET: 'projektkundenstraße',
      PROJECT_CUSTOMER_PLZ: 'projektkundenplz',
      PROJECT_CUSTOMER_POSTAL_BOX: 'projektkundenpostfach',
      PROJECT_CUSTOMER_POSTAL_BOX_CITY: 'projektkundenpostfachort',
      PROJECT_CUSTOMER_POSTAL_BOX_PLZ: 'projektkundenpostfachplz',
      PROJECT_CUSTOMER_GROUP: 'Projektkundengruppe',
    },
    PROJECT_COST_CENTER: {
      PROJECT_COST_CENTER_NAME: 'Projektkostenstellenname',
      PROJECT_COST_CENTER_NUMBER: 'Projektkostenstellennummer',
    },
  },
  BUSINESSPARTNER: {
    BUSINESSPARTNER_VAT_ID_NUMBER: 'USTIdNr',
    BUSINESSPARTNER_NUMBER: 'Nummer',
    BUSINESSPARTNER_ADDRESS_HEAD: {
      BUSINESSPARTNER_STREET: 'Straße',
      BUSINESSPARTNER_NAME_ROW_1: 'Firma_Zeile1',
      BUSINESSPARTNER_NAME_ROW_2: 'Firma_Zeile2',
      BUSINESSPARTNER_NAME_ROW_3: 'Firma_Zeile3',
      BUSINESSPARTNER_ADDRESS: 'Adresse',
      BUSINESSPARTNER_COUNTRY: 'StaatLang',
      BUSINESSPARTNER_COUNTRY_SHORT: 'Staat',
      BUSINESSPARTNER_ADDRESS_WITHOUT_COUNTRY_AP: 'AdresseohneLandohneAnsprechpartner',
      BUSINESSPARTNER_ADDRESS_WITHOUT_COUNTRY: 'AdresseAdresseohneLandohneLandohneAnsprechpartner',
      BUSINESSPARTNER_CITY: 'Ort',
      BUSINESSPARTNER_PLZ: 'PLZ',
    },
    BUSINESSPARTNER_COMMUNICATION: {
      BUSINESSPARTNER_FAX: 'Telefax',
      BUSINESSPARTNER_PHONE: 'Telefon',
    },
    BUSINESSPARTNER_NOTE: 'KundenNotiz',
    BUSINESSPARTNER_NAME: 'Kurzname',
    BUSINESSPARTNER_FIRST_CONTACT: 'Erstkontakt',
    BUSINESSPARTNER_LAST_CONTACT: 'Letztkontakt',
    BUSINESSPARTNER_GROUP: 'Gruppe',
    BUSINESSPARTNER_BANK: {
      BUSINESSPARTNER_BANK_BIC: 'Bankverbindung_BIC',
      BUSINESSPARTNER_BANK_BLZ: 'Bankverbindung_BLZ',
      BUSINESSPARTNER_BANK_IBAN: 'Bankverbindung_IBAN',
      BUSINESSPARTNER_BANK_OWNER: 'Bankverbindung_Kontoinhaber',
      BUSINESSPARTNER_BANK_ACC_NUMBER: 'Bankverbindung_Kto',
      BUSINESSPARTNER_BANK_NAME: 'Bankverbindung_Bank',
    },
    BUSINESSPARTNER_PRIVATE_PERSON: {
      BUSINESSPARTNER_PRIVATE_PERSON_SALUTATION: 'Anrede',
      BUSINESSPARTNER_PRIVATE_PERSON_SALUTATION_LOWER_CASE: 'Anrede_Kleinbuchstabe',
      BUSINESSPARTNER_PRIVATE_PERSON_SALUTATION_NO_COMMA: 'Anrede_OhneKomma',
      BUSINESSPARTNER_PRIVATE_PERSON_EMAIL: 'Email',
    },
    BUSINESSPARTNER_CONTACT_PERSON: {
      BUSINESSPARTNER_CONTACT_PERSON_SALUTATION: 'Anrede',
      BUSINESSPARTNER_CONTACT_PERSON_SALUTATION_LOWER_CASE: 'Anrede_Kleinbuchstabe',
      BUSINESSPARTNER_CONTACT_PERSON_SALUTATION_NO_COMMA: 'Anrede_OhneKomma',
      BUSINESSPARTNER_CONTACT_PERSON_PHONE: 'AnsprechpartnerTelefon',
      BUSINESSPARTNER_CONTACT_PERSON_FAX: 'AnsprechpartnerTelefax',
      BUSINESSPARTNER_CONTACT_PERSON_PHONE_EXTENSION: 'AnsprechpartnerDurchwahl',
      BUSINESSPARTNER_CONTACT_PERSON_NOTE: 'AnsprechpartnerNotiz',
      BUSINESSPARTNER_CONTACT_PERSON_PHONE_MOBILE: 'AnsprechPartnerMobil',
      BUSINESSPARTNER_CONTACT_PERSON_EMAIL: 'AnsprechPartnerEmail',
    },
    BUSINESSPARTNER_EMAIL: 'Email',
    BUSINESSPARTNER_WEBSITE: 'Internet',
  },
  EDITOR: {
    EDITOR_NAME: 'Schreibender',
    EDITOR_ROLE: 'FunktionSchreibender',
    EDITOR_PREFIX: 'VertreterPräfix',
    EDITOR_DEPARTMENT: 'VertreterAbteilung',
  },
  USER: {
    USER_NAME: 'BenutzerLang',
    USER_SIGN: 'UnserZeichen',
    USER_DEPARTMENT: 'MyAbteilung',
    USER_EMAIL: 'MyEmail',
    USER_ROLE: 'MyFunktion',
    USER_ROLE_2: 'MyFunktion2',
    USER_TITLE: 'MyTitel',
    USER_FAX: 'MyTelefax',
    USER_PHONE: 'MyTelefon',
    USER_MOBILE_PHONE: 'MyMobileNumber',
  },
} satisfies Group

const catalogues = { email, erp, document: letter }

/** The kind of text: mails, mails with ERP documents, or printed documents. */
export type TextmarkType = keyof typeof catalogues

export interface Textmark {
  /** The id with which templates store its position. */
  id: string
  label: string
  /** The server's name of the field; undefined for a group. */
  accessor?: string
  /** The text key of the label. */
  name: string
  subItems?: Textmark[]
}

/** The groups of text marks for a kind of text. */
export function getTextmarks({ type }: { type: TextmarkType }) {
  invariant(Object.hasOwn(catalogues, type), `Textmarks for type ${type} is not defined`)
  return marksOf(catalogues[type])
}

const marksOf = (group: Group): Textmark[] =>
  Object.entries(group).map(([key, content]) => {
    const id = `TEXTMARK.${key}`
    // Two groups have the same label as one of their marks.
    const name = id.replace(/_HEAD$/, '')
    const mark = { id, name, label: findText(name) ?? name }
    return typeof content === 'string' ? { ...mark, accessor: content } : { ...mark, subItems: marksOf(content) }
  })

/** Returns all text marks, sorted by name. A search returns the matching marks and groups of the second level. */
export function searchTextmarks(groups: Textmark[], text: string): Textmark[] {
  const wanted = text.trim().toLowerCase()
  if (wanted)
    return groups.flatMap(({ subItems = [] }) => subItems.filter((mark) => mark.label.toLowerCase().includes(wanted)))
  const all = groups.map((mark) => ({ ...mark, subItems: mark.subItems && searchTextmarks(mark.subItems, '') }))
  return sortedByName(all, ({ label }) => label)
}

/** The HTML of a text mark. The server and the editor recognise it by its classes. */
export function textmarkMarkup({ accessor, name, label }: Textmark) {
  const outer = document.createElement('span')
  outer.style.fontSize = MAIL_FONT.fontSize
  const mark = outer.appendChild(document.createElement('span'))
  mark.className = 'textmarke fr-deletable blockinput'
  mark.dataset.item = accessor
  mark.dataset.name = name
  mark.textContent = label
  return outer.outerHTML
}
