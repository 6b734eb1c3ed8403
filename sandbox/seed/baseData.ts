// Look-ups: groups, categories, terms, countries and other options of the forms.
import { type Kit, seedKit } from './kit.ts'
import { cities, moreCities } from './words.ts'

/** Parses a tree of groups. Each level is indented by two spaces. */
const tree = (text: string) => {
  const parents: number[] = []
  return text
    .trim()
    .split('\n')
    .map((line, index) => {
      const level = /^ */.exec(line)![0].length / 2
      parents[level] = index + 1
      return { code: index + 1, name: line.trim(), index, parentCode: level ? parents[level - 1] : 0 }
    })
}

export const customerGroups = tree(`Handwerk
  Ausbau
  Installation
Industrie
  Maschinen- und Anlagenbau
  Medizintechnik und Laborbedarf
Öffentliche Auftraggeber
  Kommunen
  Kliniken
Privatkunden`)
export const supplierGroups = tree(`Material
  Rohmaterial
  Zukaufteile
Dienstleister`)
export const projectGroups = tree(`Kundenprojekte
  Anlagen
  Service
Intern`)
export const articleGroups = tree(`Ware
  Elektro
  Mechanik
Dienstleistung`)
export const groupTrees = {
  getKundenGruppen: customerGroups,
  getLieferantenGruppen: supplierGroups,
  getProjektGruppen: projectGroups,
  getArtikelGruppen: articleGroups,
}
/** The groups without sub-groups. Only these can contain records. */
export const leavesOf = (groups: typeof customerGroups) =>
  groups.filter(({ code }) => !groups.some(({ parentCode }) => parentCode === code)).map(({ code }) => code)

const categoryClasses = {
  Messekontakt: ['Hannover 2026', 'Nürnberg 2026', 'Stuttgart 2025'],
  Newsletter: ['Antriebstechnik', 'Service', 'Weihnachtspost'],
  Wartungsvertrag: ['Gold', 'Silber', 'Bronze'],
  Lieferantenbewertung: ['A-Lieferant', 'B-Lieferant'],
}
/** Projects have their own categories. */
const projectCategoryClasses = {
  Bauart: ['Neubau', 'Umbau', 'Erweiterung'],
  Branche: ['Logistik', 'Lebensmittel', 'Automobil'],
}
const marksOf = (classes: Record<string, string[]>) =>
  Object.entries(classes).flatMap(([kategorieKlasseName, names], klasse) =>
    names.map((kategorieName, index) => ({
      kategorieCode: (klasse + 1) * 10 + index,
      kategorieKlasseCode: klasse + 1,
      kategorieName,
      kategorieKlasseName,
    })),
  )
export const categories = marksOf(categoryClasses)
export const projectCategories = marksOf(projectCategoryClasses)

export function seedBaseData({ put, names }: Kit) {
  for (const [entity, groups] of [
    ['customerGroup', customerGroups],
    ['supplierGroup', supplierGroups],
    ['projectGroup', projectGroups],
    ['articleGroup', articleGroups],
  ] as const)
    put(
      entity,
      groups.map(({ code, name, index }) => ({ code, name, index })),
    )
  put(
    'categoryClass',
    Object.entries(categoryClasses).map(([name, entries], index) => ({
      code: index + 1,
      name,
      hide: false,
      sortierung: index,
      firmenverteiler: true,
      personenverteiler: index < 2,
      kundenverteiler: index < 3,
      lieferantenverteiler: index === 3 || index === 1,
      verteiler: entries.map((category, position) => ({
        __typename: 'Verteiler',
        code: (index + 1) * 10 + position,
        name: category,
        hide: false,
        firmenverteiler: true,
        personenverteiler: index < 2,
        artikelverteiler: false,
        auftragsverteiler: false,
        standardKunde: false,
        standardLieferant: false,
        kategorieKlasse: {
          __typename: 'VerteilerKlasse',
          code: index + 1,
          name,
          hide: false,
          personenverteiler: index < 2,
          kundenverteiler: index < 3,
          lieferantenverteiler: index === 3 || index === 1,
          firmenverteiler: true,
          artikelverteiler: false,
          pflichtKunden: false,
          pflichtLieferanten: false,
        },
      })),
    })),
  )
  put(
    'projectCategoryClass',
    Object.entries(projectCategoryClasses).map(([name, names], index) => ({
      code: index + 1,
      name,
      categories: names.map((category, place) => ({
        __typename: 'ProjektKategorie',
        code: (index + 1) * 10 + place,
        name: category,
        oberkategorieCode: index + 1,
      })),
    })),
  )
  names('currency', 'EUR', 'CHF', 'USD', 'GBP')
  names('topicSimple', 'Messe', 'Beschwerde', 'Empfehlung')
  // The company's own language has the key 0.
  put(
    'baseDataLanguage',
    ['Deutsch', 'Englisch', 'Französisch', 'Niederländisch'].map((name, code) => ({ code, name })),
  )
  names('tour', 'Tour Nord', 'Tour Süd', 'Tour Rhein-Main', 'Tour Ost', 'Selbstabholer', 'Spedition')
  names('partialInvoiceLogic', 'Nach Baufortschritt', '30 / 60 / 10', 'Keine Teilrechnungen')
  names('taxGroup', 'Inland', 'EU mit USt-IdNr.', 'Drittland')
  put('priceGroup', [
    { code: 1, name: 'Listenpreis', bruttopreis: false, waehrungCode: 1 },
    { code: 2, name: 'Händler', bruttopreis: false, waehrungCode: 1 },
    { code: 3, name: 'Endkunde brutto', bruttopreis: true, waehrungCode: 1 },
    { code: 4, name: 'Schweiz', bruttopreis: false, waehrungCode: 2 },
  ])
  put('salutation', [
    {
      code: 1,
      anredeName: 'Herr',
      maennlich: true,
      weiblich: false,
      nummer: 1,
      standardBriefanrede: 'Sehr geehrter Herr',
      nameOderVorname: true,
    },
    {
      code: 2,
      anredeName: 'Frau',
      maennlich: false,
      weiblich: true,
      nummer: 2,
      standardBriefanrede: 'Sehr geehrte Frau',
      nameOderVorname: true,
    },
    {
      code: 3,
      anredeName: 'Hallo',
      maennlich: false,
      weiblich: false,
      nummer: 3,
      standardBriefanrede: 'Hallo',
      nameOderVorname: false,
    },
    {
      code: 4,
      anredeName: 'Firma',
      maennlich: false,
      weiblich: false,
      nummer: 4,
      standardBriefanrede: 'Sehr geehrte Damen und Herren',
    },
  ])
  const term = (code: number, notiz: string, zahlungsziel: number, skontoProzent = 0, skontoTage = 0) => ({
    code,
    notiz,
    langtext: notiz,
    zahlungsziel,
    skontoProzent,
    skontoTage,
    skonto2Prozent: 0,
    skonto2Tage: 0,
  })
  put('paymentKind', [
    term(1, '14 Tage 2 % Skonto, 30 Tage netto', 30, 2, 14),
    term(2, 'Sofort ohne Abzug', 0),
    term(3, '30 Tage netto', 30),
    term(4, 'Lastschrift', 7),
    term(5, 'Vorkasse', 0),
    term(6, '10 Tage 3 % Skonto, 60 Tage netto', 60, 3, 10),
  ])
  put('deliveryKind', [
    { code: 1, text: 'Frei Haus', langtext: 'Lieferung frei Haus', schluessel: 'DDP', stufe: 0 },
    { code: 2, text: 'Ab Werk', langtext: 'Ab Werk, unverpackt', schluessel: 'EXW', stufe: 0 },
    { code: 3, text: 'Selbstabholung', langtext: 'Der Kunde holt ab', schluessel: 'ABH', stufe: 0 },
  ])
  put('ledgerAccount', [
    { code: 1, nummer: 8400, name: 'Erlöse 19 % USt', art: 6, steuerschluessel: 3, deaktiviert: false },
    { code: 2, nummer: 8300, name: 'Erlöse 7 % USt', art: 6, steuerschluessel: 2, deaktiviert: false },
    { code: 3, nummer: 8125, name: 'Steuerfreie innergemeinschaftliche Lieferungen', art: 6, deaktiviert: false },
    { code: 4, nummer: 3400, name: 'Wareneingang 19 % Vorsteuer', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 5, nummer: 4930, name: 'Bürobedarf', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 6, nummer: 1200, name: 'Bank', art: 2, deaktiviert: false },
  ])
  put('costCenter', [
    { code: 1, nummer: 100, name: 'Vertrieb' },
    { code: 2, nummer: 200, name: 'Fertigung' },
  ])
  put(
    'country',
    seedKit
      .words(
        `DE Deutschland, AT Österreich, CH Schweiz, FR Frankreich, NL Niederlande, BE Belgien, DK Dänemark, PL Polen,
        CZ Tschechien, IT Italien, ES Spanien, LU Luxemburg, GB Großbritannien, IE Irland, US Vereinigte Staaten`,
      )
      .map((entry, index) => ({
        code: index + 1,
        kennzeichen: entry.slice(0, 2),
        langtext: entry.slice(3),
        angelsaechsisch: /^(GB|IE|US)/.test(entry),
      })),
  )
  const lookUps = (objArt: string, first: number, ...entries: string[]) =>
    entries.map((name, index) => ({ code: first + index, name, objArt, wert: index + 1, abgeschlossenStatus: 0 }))
  put('lookUp', [
    ...lookUps('PROJEKT_STATI', 1, 'Offen', 'Laufend'),
    { code: 3, name: 'Abgeschlossen', objArt: 'PROJEKT_STATI', wert: 3, abgeschlossenStatus: -1 },
    ...lookUps('ADRESSVERKNUEPFUNG', 20, 'Tochtergesellschaft', 'Muttergesellschaft', 'Steuerberater', 'Architekt'),
    ...lookUps('FUNKTIONEN_AP', 30, 'Geschäftsführung', 'Einkauf', 'Buchhaltung', 'Technik'),
    ...lookUps('TITELBEIM_SCANNEN', 40, 'Rechnung', 'Lieferschein'),
  ])
  const option = (name: string) => `;;;${'```'}${name}${'```'}`
  const customField = (code: number, tableType: string, fieldType: string, name: string) => ({
    code,
    fieldNumber: code % 100,
    name,
    fieldType,
    tableType,
    index: code % 100,
    pflichtFeld: false,
  })
  put('customFieldDefinition', [
    customField(501, 'KUNDEN', 'TEXT', 'Kundennummer alt'),
    customField(502, 'KUNDEN', 'DATE_TYPE', 'Jahresgespräch am'),
    customField(503, 'KUNDEN', 'CHECK', 'Rahmenvertrag'),
    customField(504, 'KUNDEN', 'CAPTION', 'Betreuung'),
    customField(505, 'KUNDEN', 'NUMERIC', 'Maschinen im Feld'),
    customField(
      506,
      'KUNDEN',
      'COMBO',
      `Betreuung${option('Innendienst')}${option('Außendienst')}${option('Partner')}`,
    ),
    customField(507, 'KUNDEN', 'RADIO', `Potenzial${option('hoch')}${option('mittel')}${option('gering')}`),
    customField(601, 'LIEFERANTEN', 'TEXT', 'Unsere Kundennummer'),
    customField(701, 'K_ANSPRECH_P', 'TEXT', 'Assistenz'),
  ])
}

/** The places and postal codes of the address look-ups. */
export const places = [...cities, ...moreCities].map(({ plz, ort }) => ({ plz, ort }))
