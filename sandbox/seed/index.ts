// The records of one tenant. The same options give the same records on every run.
import { ObjectTypeByEntity } from '../../src/model/objectTypes.ts'
import { definitionOf, keyOf } from '../model.ts'
import { md5 } from '../sessions.ts'
import type { Row, Store } from '../store.ts'
import { type Random, randomFrom } from './random.ts'
import * as words from './words.ts'

export type SeedOptions = { customers?: number; random?: number; today?: string }

const ascii = (text: string) =>
  text
    .toLowerCase()
    .replace(/ä/g, 'ae')
    .replace(/ö/g, 'oe')
    .replace(/ü/g, 'ue')
    .replace(/ß/g, 'ss')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')

export function seed(store: Store, tenant: number, { customers = 300, random = 1, today }: SeedOptions) {
  const r = randomFrom(random * 1000 + tenant)
  const start = new Date(today ?? new Date().toISOString().slice(0, 10)).getTime()
  const day = (offset: number, hour = 8) => new Date(start + offset * 864e5 + hour * 36e5).toISOString()
  const put = (entity: string, rows: Row[]) => {
    checkNames(entity, rows[0])
    return rows.map((row) =>
      store.put(entity, { insertTime: day(-400), updateTime: day(-10), ...row }, { silent: true }),
    )
  }
  const many = (count: number, make: (number: number) => Row) =>
    Array.from({ length: count }, (_, index) => make(index + 1))
  const names = (entity: string, ...list: string[]) =>
    put(
      entity,
      list.map((name, index) => ({ code: index + 1, name })),
    )

  put('tenant', [
    { code: 1, name: 'Musterwerk GmbH', staat: 'DE', ort: 'Hannover', pLZ: '30159' },
    { code: 2, name: 'Musterwerk Service GmbH', staat: 'DE', ort: 'Kassel', pLZ: '34117' },
  ])
  names('userRole', 'Verwaltung', 'Vertrieb', 'Technik')
  names('customerGroup', 'Stammkunden', 'Interessenten', 'Händler', 'Öffentliche Hand')
  names('supplierGroup', 'Material', 'Dienstleister')
  names('projectGroup', 'Intern', 'Kundenprojekte')
  names('currency', 'EUR', 'CHF', 'USD')
  names('topicSimple', 'Messe', 'Beschwerde', 'Empfehlung')
  put('salutation', [
    { code: 1, anredeName: 'Herr', maennlich: true, weiblich: false },
    { code: 2, anredeName: 'Frau', maennlich: false, weiblich: true },
  ])
  put('paymentKind', [
    { code: 1, notiz: '14 Tage 2 % Skonto, 30 Tage netto', zahlungsziel: 30 },
    { code: 2, notiz: 'Sofort ohne Abzug', zahlungsziel: 0 },
  ])
  put('lookUp', [
    ...['Offen', 'Laufend', 'Abgeschlossen'].map((name, index) => ({
      code: index + 1,
      name,
      objArt: 'PROJEKT_STATUS',
      abgeschlossenStatus: index === 2 ? -1 : 0,
    })),
  ])
  put('customFieldDefinition', [
    { code: 501, fieldNumber: 1, name: 'Kundennummer alt', fieldType: 'TEXT', tableType: 'KUNDEN', index: 1 },
  ])

  const users = put(
    'user',
    many(12, (code) => {
      const { vorname, nachname } = personOf(r, code)
      const eMail = code === 1 ? 'demo@musterwerk.example' : `${ascii(vorname)}.${ascii(nachname)}@musterwerk.example`
      return {
        code,
        vorname,
        nachname,
        eMail,
        anzeigename: `${vorname} ${nachname}`,
        zeichen: vorname.slice(0, 1) + nachname.slice(0, 1),
        anmeldeName: eMail,
        benutzerArt: 'BENUTZER',
        abteilung: r.pick(['Verwaltung', 'Vertrieb', 'Technik']),
        master: code === 1,
        ausgeschieden: code === 12,
        role: store.get('userRole', (code % 3) + 1),
        mfaMode: code === 3 ? 1 : 0,
        vorgesetzterCode: code === 1 ? null : 1,
        urlaubsgenehmigerCode: 1,
        telefon: `+49 511 1000-${code}`,
      }
    }),
  )
  // Known to the sign-in only, not to the schema.
  for (const user of users)
    Object.assign(user, {
      passwordHash: md5('demo'),
      mandanten: user.code === 4 ? [] : [1, 2],
      rechte: `[${'1'.repeat(634)}]`,
    })

  const company = (code: number) => {
    const { ort, plz, vorwahl } = r.pick(words.cities)
    const owner = r.pick(words.lastNames)
    const name = `${owner} ${r.pick(words.trades)} ${r.pick(words.forms)}`
    return {
      code,
      name,
      firma1: name,
      ort,
      plz,
      vorwahl,
      strasse: `${r.pick(words.streets)} ${r.int(1, 180)}`,
      staat: 'DE',
      telefon: `${vorwahl} ${r.int(10000, 999999)}`,
      eMail: `info@${ascii(owner)}-${code}.example`,
      interNet: `www.${ascii(owner)}-${code}.example`,
      erloschen: r.chance(0.05) ? -1 : 0,
      waehrungCode: 1,
      zahlungsCode: r.int(1, 2),
      anredeCode: null,
      vertreterCode: r.int(1, 11),
      erstkontakt: day(-r.int(30, 3000)),
      letzterkontakt: day(-r.int(0, 300)),
      privatkunde: false,
      notiz: '',
    }
  }
  const partners = {
    KUNDE: put(
      'customer',
      many(customers, (code) => ({
        ...company(code),
        nummer: String(10000 + code),
        grCode: r.int(1, 4),
        kreditlimit: r.int(1, 50) * 1000,
        customFields: [{ __typename: 'CustomField', key: 501, value: `A-${code}` }],
      })),
    ),
    LIEFERANT: put(
      'supplier',
      many(Math.ceil(customers / 5), (code) => ({
        ...company(code),
        nummer: String(70000 + code),
        grCode: r.int(1, 2),
      })),
    ),
  }
  const partner = () => {
    const sdObjType = r.chance(0.85) ? ('KUNDE' as const) : ('LIEFERANT' as const)
    return { sdObjType, code: r.pick(partners[sdObjType]).code as number }
  }
  put(
    'contact',
    many(customers * 2, (code) => {
      const { vorname, nachname, anredeCode } = personOf(r, code)
      const { sdObjType, code: geschaeftspartnerCode } = code <= customers ? { sdObjType: 'KUNDE', code } : partner()
      return {
        code,
        vorname,
        name: nachname,
        anredeCode,
        anzeigename: `${vorname} ${nachname}`,
        geschaeftspartnerCode,
        sdObjType,
        funktion: r.pick(['Einkauf', 'Geschäftsführung', 'Technik']),
        eMail: `${ascii(vorname)}.${ascii(nachname)}@kontakt-${code}.example`,
        telefon: `0511 ${r.int(10000, 99999)}`,
        entlassen: r.chance(0.05),
        hauptansprechpartner: code <= customers,
      }
    }),
  )

  const activities = Math.max(50, Math.min(customers, 5000))
  put(
    'project',
    many(activities, (code) => ({
      code,
      nummer: `P${10000 + code}`,
      name: `${r.pick(words.projectKinds)} ${r.pick(words.trades)} ${r.pick(words.cities).ort}`,
      kundenCode: r.int(1, customers),
      grCode: r.int(1, 2),
      projektStatusCode: r.int(1, 3),
      bCode: r.int(1, 11),
      projektLeiterInternCode: r.int(1, 11),
      etat: r.int(5, 500) * 1000,
      vonDatum: day(-r.int(0, 600)),
      bisDatum: day(r.int(1, 400)),
    })),
  )
  put(
    'task',
    many(activities, (code) => {
      const { sdObjType, code: sDObjMemberCode } = partner()
      return {
        code,
        titel: r.pick(words.tasks),
        notiz: '',
        datum: day(-r.int(0, 60)),
        enddatum: day(r.int(-10, 30)),
        benutzerCode: r.int(1, 11),
        bCode: r.int(1, 11),
        sDObjType: sdObjType,
        sDObjMemberCode,
        projektCode: r.chance(0.5) ? r.int(1, activities) : null,
        status: r.pick(['OFFEN', 'IN_ARBEIT', 'ERLEDIGT']),
        erledigt: 0,
        prioritaet: r.int(1, 3),
        gelesen: r.chance(0.7),
        zeitbedarf: r.int(1, 16) / 8,
      }
    }),
  )
  put(
    'note',
    many(activities, (code) => {
      const { sdObjType, code: sDObjMemberCode } = partner()
      return {
        code,
        titel: `Gesprächsnotiz ${code}`,
        notizText: 'Ergebnis der Besprechung festgehalten.',
        datum: day(-r.int(0, 200)),
        benutzerCode: r.int(1, 11),
        sDObjType: sdObjType,
        sDObjMemberCode,
      }
    }),
  )
  put(
    'appointment',
    many(activities, (code) => {
      const { sdObjType, code: sdObjMemberCode } = partner()
      const offset = r.int(-30, 30)
      const hour = r.int(7, 15)
      return {
        code,
        titel: r.pick(['Besprechung', 'Vor-Ort-Termin', 'Abnahme', 'Schulung']),
        datumVon: day(offset, hour),
        datumBis: day(offset, hour + r.int(1, 3)),
        benutzerCode: r.int(1, 11),
        sdObjType,
        sdObjMemberCode,
        parentCode: 0,
        ganztags: false,
        ort: r.pick(words.cities).ort,
      }
    }),
  )
  put(
    'article',
    many(200, (code) => ({
      code,
      nummer: `A${1000 + code}`,
      name: `${r.pick(words.articles)} ${r.pick(['S', 'M', 'L', 'XL'])}${code}`,
      euroNettopreis: r.euro(5, 900),
      stillgelegt: false,
    })),
  )
  put(
    'offer',
    many(activities, (code) => {
      const positionen = many(r.int(1, 6), (index) => {
        const article = store.get('article', r.int(1, 200))!
        const anzahl = r.int(1, 20)
        const einzelpreis = article.euroNettopreis as number
        return {
          __typename: 'Position',
          code: code * 100 + index,
          index: index - 1,
          nummer: String(index),
          positionsArt: 'STANDARD',
          artikelCode: article.code,
          artikelNummer: article.nummer,
          kurztext: article.name,
          anzahl,
          einzelpreis,
          mwst: 19,
          gesamtpreis: Math.round(anzahl * einzelpreis * 100) / 100,
        }
      })
      const wert = Math.round(positionen.reduce((sum, { gesamtpreis }) => sum + (gesamtpreis as number), 0) * 100) / 100
      return {
        code,
        nummer: `AN-${code}`,
        datum: day(-r.int(0, 500)),
        hauptadresseCompanyType: 'KUNDE',
        hauptadresseCompanyCode: r.int(1, customers),
        benutzerCode: r.int(1, 11),
        waehrungCode: 1,
        abgeschlossen: r.chance(0.5) ? -1 : 0,
        wert,
        positionen,
      }
    }),
  )

  put(
    'layout',
    ['KUNDE', 'LIEFERANT', 'PROJEKT'].map((layoutType, index) => ({
      id: `00000000-0000-4000-8000-00000000000${index}`,
      layoutType,
      name: 'Standard',
      defaultLayout: true,
      definition: JSON.stringify(layoutOf(layoutType)),
      mandantenCode: tenant,
    })),
  )
  put(
    'entitySchema',
    Object.entries({
      customer: ['Name'],
      supplier: ['Name'],
      project: ['Name'],
      task: ['Titel'],
      note: ['Titel'],
      appointment: ['Titel', 'DatumVon'],
    }).map(([entity, required]) => ({
      objectType: ObjectTypeByEntity[entity],
      entityName: definitionOf(entity).remote.fragmentName,
      mandantenCode: tenant,
      databaseType: 'SQL',
      jsonSchema: JSON.stringify(schemaOf(store, entity, required)),
    })),
  )
}

const layoutOf = (layoutType: string) => [
  {
    id: `${layoutType}-1`,
    collapsed: false,
    type: 'custom',
    name: 'Übersicht',
    widgets: [
      ['Aufgabe', 'Aufgaben', 'date'],
      ['Angebot', 'Angebote', 'date'],
      ['Notiz', 'Notizen', 'date'],
    ].map(([entityTypeName, title, sortField]) => ({
      id: `${layoutType}-${entityTypeName}`,
      title,
      type: 'EntityList',
      config: {
        entities: [
          {
            entityTypeName,
            filters: [],
            sortField,
            ui: {
              columns: [{ accessor: 'date' }, { accessor: entityTypeName === 'Angebot' ? 'number' : 'title' }],
              rowModifiers: [],
            },
          },
        ],
      },
    })),
  },
]

/** A JSON schema from the kinds of the stored values; the server writes property names with a capital letter. */
function schemaOf(store: Store, entity: string, required: string[]) {
  const properties = Object.entries(store.all(entity)[0] ?? {}).flatMap(([name, value]) => {
    const type = { string: 'string', number: 'number', boolean: 'boolean' }[typeof value as string]
    return type && name !== '__typename'
      ? [
          [
            name[0]!.toUpperCase() + name.slice(1),
            { type: [type, 'null'], ...(/^\d{4}-\d\d-\d\dT/.test(String(value)) && { format: 'date-time' }) },
          ],
        ]
      : []
  })
  return { type: 'object', required, properties: Object.fromEntries(properties) }
}

function personOf(r: Random, number: number) {
  const female = number % 2 === 1
  return {
    vorname: r.pick(female ? words.firstNamesFemale : words.firstNamesMale),
    nachname: r.pick(words.lastNames),
    anredeCode: female ? 2 : 1,
  }
}

function checkNames(entity: string, row: Row = {}) {
  const known = new Set(Object.values(definitionOf(entity).fieldDefinitions).map(({ alias }) => alias))
  const unknown = Object.keys(row).filter((name) => !known.has(name) && name !== keyOf(entity))
  if (unknown.length) throw new Error(`Seed of ${entity}: the model has no field ${unknown.join(', ')}.`)
}
