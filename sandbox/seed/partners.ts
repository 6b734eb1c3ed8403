// Customers, suppliers and their contacts. Tests and demonstrations depend on the first customers.
import type { Row } from '../store.ts'
import { categories, customerGroups, leavesOf, supplierGroups } from './baseData.ts'
import { type Kit, seedKit } from './kit.ts'
import { personOf, supplierOf } from './users.ts'
import * as words from './words.ts'

const { ascii, many } = seedKit

const price = (code: number, artikelNummer: string, name: string, bemerkung: string, nettoPreis: number) => ({
  __typename: 'KundenIndividuellerPreis',
  code,
  artikelNummer,
  artikel: { __typename: 'Artikel', code, name },
  bemerkung,
  nettoPreis,
})

/** Customer 1 has a value in every field. Supplier 1 has the same key. */
const wellFilled: Row = {
  name: 'Antriebstechnik Bößenecker & Söhne, Schwabach',
  firma1: 'Antriebstechnik Bößenecker & Söhne',
  firma2: 'Gesellschaft für Getriebe- und Fördertechnik mbH',
  strasse: 'Nördlinger Str. 7–11',
  plz: '91126',
  ort: 'Schwabach',
  telefon: '09122 6410',
  telefax: '09122 641-99',
  eMail: 'einkauf@boessenecker.example',
  interNet: 'boessenecker-antriebe.example',
  kundennr: 'L-7730-B',
  notiz:
    'Bestellungen nur mit Freigabe durch Frau Bößenecker-Thürmann. Anlieferung werktags 6:30 bis 14:00 Uhr, Tor 3.',
  postfach: '1250',
  pLZPostfach: '91124',
  ortPostfach: 'Schwabach',
  kreditlimit: 25000,
  erloschen: 0,
  gesperrt: 0,
  nebenAdrCode1: 2,
  nebenAdrType1: 'KUNDE',
  nebenAdrCode2: 3,
  nebenAdrType2: 'KUNDE',
  uSTIDNR: 'DE123456789',
  konzernkennzeichen: 'BÖ-AT',
  taxGroupCode: 1,
  rabattvorschlag: 3.5,
  rabatt2: 0,
  intrastatNichtberuecksichtigen: 0,
  teilrechnungslogikCode: 1,
  zahlungsCode: 1,
  zahlungsfrist: 30,
  skonto: 2,
  skontofrist: 14,
  skonto2: 0,
  skonto2Frist: 0,
  vertreterSDObjMemberCode: 2,
  vertreterSDObjType: 1,
  provision: 4,
  rechnungsform: 'ELEKTRONISCH',
  eRechnungFormat: 'X_RECHNUNG',
  rechnungsadresseEMail: 'rechnung@boessenecker.example',
  tourCode: 2,
  mahntoleranz: 5,
  mahnsperre: false,
  defaultErpTexts: [
    {
      __typename: 'DefaultErpText',
      code: 1,
      textType: 'OFFER_HEADER',
      text: '<p>Vielen Dank für Ihre Anfrage.</p><p>Wir bieten Ihnen an:</p>',
    },
    {
      __typename: 'DefaultErpText',
      code: 2,
      textType: 'OFFER_CLOSING',
      text: '<p>An dieses Angebot halten wir uns <b>30 Tage</b> gebunden.</p>',
    },
  ],
  individuellePreise: [
    price(1, 'A1001', 'Kegelrad S1', 'Rahmenvertrag 2026', 118.4),
    price(2, 'A1017', 'Kupplung L17', '', 42.375),
  ],
}

const company = (firma1: string, strasse: string, plz: string, ort: string, domain: string): Row => ({
  name: `${firma1}, ${ort}`,
  firma1,
  firma2: '',
  strasse,
  plz,
  ort,
  eMail: `info@${domain}.example`,
  interNet: `www.${domain}.example`,
  privatkunde: false,
  anredeCode: null,
})

const special: Record<number, Row> = {
  1: wellFilled,
  3: {
    ...company(
      'Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft',
      'Innkai 12',
      '94032',
      'Passau',
      'donaudampf',
    ),
    name: `Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft ${'und Partner '.repeat(9)}Passau`.slice(
      0,
      200,
    ),
  },
  4: company('Café "Möwenblick" <b>& Söhne</b>', 'Seestraße 4', '83236', 'Übersee', 'moewenblick'),
  5: company('Bauunternehmung von Thürheim Nachf.', 'Donaustraße 18', '78166', 'Donaueschingen', 'thuerheim'),
  6: company('Klinikum Fünfseenland gGmbH', 'Seeblick 3', '82319', 'Starnberg', 'klinikum-fuenfseenland'),
  7: {
    ...company('Lüneburger Saatgut Vertrieb', 'Heideweg 7', '21335', 'Lüneburg', 'lueneburger-saatgut'),
    erloschen: -1,
  },
}
/** Another user has locked customer 5. Customer 6 has many contacts. */
export const lockedCustomer = 5
const crowded = { customer: 6, contacts: 2000 }

/**
 * The price groups of customers and documents, repeated by frequency. Documents of the third group, with gross prices,
 * are read-only.
 */
export const priceGroups = [1, 1, 1, 1, 1, 2, 2, 2, 2, 3]

export function seedPartners({ r, day, put, get, all, customers }: Kit) {
  const groups = { KUNDE: leavesOf(customerGroups), LIEFERANT: leavesOf(supplierGroups) }
  const thisYear = Number(day(0).slice(0, 4))
  const keyFigures = (type: string, code: number) => ({
    __typename: type,
    salesValues: [thisYear - 1, thisYear].map((year) => ({
      __typename: `${type}SalesValueYear`,
      fromDate: `${year}-01-01`,
      toDate: `${year}-12-31`,
      value: ((code * 7919 + year) % 900) * 125.5,
    })),
    vacantPositions: code % 3 ? ((code * 31) % 80) * 99.9 : 0,
    dueOpenValue: 0,
  })
  const partner = (kind: 'KUNDE' | 'LIEFERANT') => (code: number) => {
    const { ort, plz, vorwahl } = r.pick(words.cities)
    const owner = r.pick(words.lastNames)
    const trade = r.pick(words.trades)
    const isPrivate = kind === 'KUNDE' && r.chance(0.06)
    const person = personOf(r, code)
    const firm = isPrivate
      ? person.nachname
      : r.pick([
          `${trade} ${owner} ${r.pick(words.forms)}`,
          `${owner} & Söhne ${trade} ${r.pick(words.forms)}`,
          `${owner} ${trade} ${r.pick(words.forms)}`,
        ])
    const short = isPrivate
      ? `${person.vorname} ${person.nachname}`
      : firm.replace(/ (GmbH.*|AG|KG|e\. K\.|OHG|eG)$/, '')
    const domain = `${ascii(owner)}-${code}.example`
    const row: Row = {
      code,
      name: `${short}, ${ort}`,
      firma1: firm,
      firma2: isPrivate ? person.vorname : '',
      firma3: '',
      privatkunde: isPrivate,
      anredeCode: isPrivate ? person.anredeCode : null,
      ort,
      plz,
      vorwahl,
      strasse: `${r.pick(words.streets)} ${r.int(1, 180)}`,
      staat: 'DE',
      telefon: `${vorwahl} ${r.int(10000, 999999)}`,
      telefax: '',
      eMail: `info@${domain}`,
      interNet: `www.${domain}`,
      erloschen: r.chance(0.05) ? -1 : 0,
      gesperrt: r.chance(0.03) ? -1 : 0,
      waehrungCode: 1,
      sprachCode: 0,
      zahlungsCode: r.int(1, 4),
      lieferungsArtCode: r.int(1, 3),
      preisgruppe: r.pick(priceGroups),
      rechnungsform: r.pick(['ELEKTRONISCH', 'PAPIER']),
      grCode: r.pick(groups[kind]),
      vertreterCode: r.int(1, 11),
      erstkontakt: day(-r.int(0, 3000)),
      letzterkontakt: day(-r.int(0, 300)),
      personErstkontakt: r.pick(['MÖ', 'TW', 'LK']),
      notiz: '',
      kundennr: '',
      uSTIDNR: '',
      konzernkennzeichen: code % 8 ? '' : `HLD-${code}`,
      steuer: code % 17 ? 'INLAND' : code % 2 ? 'EU' : 'DRITTLAND',
      kreditlimit: r.int(1, 50) * 1000,
      kpis: keyFigures(kind === 'KUNDE' ? 'KpisCustomer' : 'KpisSupplier', code),
      kategorieZuordnungen: many(r.int(0, 2), (index) => ({
        __typename: 'KategorieZuordnung',
        markCode: code * 10 + index,
        ...categories[(code + index * 3) % categories.length],
      })),
    }
    const terms = get('paymentKind', row.zahlungsCode)!
    return {
      ...row,
      zahlungsfrist: terms.zahlungsziel,
      skonto: terms.skontoProzent,
      skontofrist: terms.skontoTage,
    }
  }
  const bankOf = (code: number, kontoinhaber: string) => ({
    __typename: 'Bankverbindung',
    code,
    name: 'Sparkasse Mittelfranken Süd',
    hauptbank: true,
    iBAN: 'DE02120300000000202051',
    bIC: 'BYLADEM1001',
    kontoinhaber,
  })

  const ownPeople = Object.fromEntries(
    all('user').map((user) => [
      supplierOf(user.code as number),
      {
        name: `${user.nachname} ${user.vorname}, Mitarbeiter`,
        firma1: user.nachname,
        firma2: user.vorname,
        eMail: user.eMail,
      },
    ]),
  )
  const rows = {
    KUNDE: put(
      'customer',
      many(customers, (code) => ({
        ...partner('KUNDE')(code),
        nummer: 10000 + code,
        customFields: [{ __typename: 'CustomField', key: 501, value: `A-${code}` }],
        bankverbindungen: code === 1 ? [bankOf(1, 'Bößenecker & Söhne')] : [],
        defaultErpTexts: [],
        ...special[code],
      })),
    ),
    LIEFERANT: put(
      'supplier',
      many(Math.max(10, Math.ceil(customers / 5)), (code) => ({
        ...partner('LIEFERANT')(code),
        nummer: 70000 + code,
        bankverbindungen: [bankOf(code + 1, code === 1 ? 'Stahlhandel Wißmann' : `Lieferant ${70000 + code}`)],
        defaultErpTexts: [],
        einkaufspreise: [],
        ...(code % 3 && { standardkonto: 3400, defaultAccount: get('ledgerAccount', 4) }),
        ...ownPeople[code],
        // Customer 18 has the same number.
        ...(code === 18 && { nummer: 10018 }),
        ...(code === 1 && {
          name: 'Stahlhandel Wißmann, Dortmund',
          firma1: 'Stahlhandel Wißmann KG',
          ort: 'Dortmund',
          plz: '44135',
          einkaufspreise: [10, 0].map((rabatt, index) => ({
            __typename: 'Einkaufspreis',
            code: index + 1,
            artikelNummer: `ST-${355 + index}`,
            gueltigAb: day(-30 * (index + 1)),
            listenpreis: 1.25 * (index + 1),
            rabatt,
            einkaufpreis: 1.125 * (index + 1),
          })),
        }),
      })),
    ),
  }
  const anyPartner = () => {
    const sdObjType = r.chance(0.85) ? ('KUNDE' as const) : ('LIEFERANT' as const)
    return { sdObjType, code: r.pick(rows[sdObjType]).code as number }
  }

  const contact = (code: number, of: { sdObjType: string; code: number }, hauptansprechpartner: boolean) => {
    const { vorname, nachname, anredeCode } = personOf(r, code)
    return {
      code,
      vorname,
      name: nachname,
      anredeCode,
      anzeigename: `${vorname} ${nachname}`,
      geschaeftspartnerCode: of.code,
      sdObjType: of.sdObjType,
      funktion: r.pick(['Einkauf', 'Geschäftsführung', 'Technik', 'Buchhaltung']),
      eMail: `${ascii(vorname)}.${ascii(nachname)}@kontakt-${of.code}.example`,
      telefon: `0511 ${r.int(10000, 99999)}`,
      entlassen: !hauptansprechpartner && r.chance(0.05),
      hauptansprechpartner,
    }
  }
  const ordinary = customers * 2
  put('contact', [
    ...many(ordinary, (code) =>
      code <= customers ? contact(code, { sdObjType: 'KUNDE', code }, true) : contact(code, anyPartner(), false),
    ),
    ...many(Math.min(crowded.contacts, customers * 10), (index) =>
      contact(ordinary + index, { sdObjType: 'KUNDE', code: crowded.customer }, false),
    ),
    contact(ordinary + crowded.contacts + 1, { sdObjType: 'LIEFERANT', code: 1 }, true),
  ])
  for (const row of rows.KUNDE) row.hauptansprechpartnerCode = row.code
  rows.LIEFERANT[0]!.hauptansprechpartnerCode = ordinary + crowded.contacts + 1
  put('department', [
    { code: 1, name: 'Einkauf', kundenCode: 1, lieferantenCode: null },
    { code: 2, name: 'Technik', kundenCode: 1, lieferantenCode: null },
    { code: 3, name: 'Versand', kundenCode: null, lieferantenCode: 1 },
    ...many(customers - 1, (index) => ({
      code: 3 + index,
      name: ['Verwaltung', 'Technik', 'Facility-Management'][index % 3],
      kundenCode: index + 1,
      lieferantenCode: null,
    })),
  ])
  // Each relation is stored twice, once per direction.
  const related = (code: number, a: [string, number], type: number, b: [string, number]) => ({
    code,
    sdObjTypeA: a[0],
    sdObjMemberCodeA: a[1],
    verknuepfungCode: type,
    sdObjTypeB: b[0],
    sdObjMemberCodeB: b[1],
    ansprechpartnerCodeA: 0,
    ansprechpartnerCodeB: 0,
  })
  put('addressConnection', [
    related(1, ['KUNDE', 1], 20, ['KUNDE', 2]),
    related(2, ['LIEFERANT', 1], 22, ['KUNDE', 6]),
    related(3, ['KUNDE', 2], 21, ['KUNDE', 1]),
    related(4, ['KUNDE', 6], 23, ['LIEFERANT', 1]),
  ])
}
