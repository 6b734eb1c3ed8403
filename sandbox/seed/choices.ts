// Options for activities, tickets, articles and travel expenses.
import { type Kit, seedKit } from './kit.ts'

const { words } = seedKit
const numbered = (text: string, first = 1) => words(text).map((name, index) => ({ code: first + index, name }))
export const uuid = (kind: number, number: number) =>
  `00000000-0000-4000-a${String(kind).padStart(3, '0')}-${String(number).padStart(12, '0')}`

export const documentClasses = words('Prüfprotokoll, Technische Zeichnung, Verträge, Fotodokumentation')
export const ticketKinds = words('Störung, Frage, Wartung, Reklamation, Ersatzteil')
export const salesGroups = [
  { code: 1, name: 'Neugeschäft', index: 0, parentCode: 0 },
  { code: 2, name: 'Anlagen', index: 1, parentCode: 1 },
  { code: 3, name: 'Einzelmaschinen', index: 2, parentCode: 1 },
  { code: 4, name: 'Bestandskunden', index: 3, parentCode: 0 },
  { code: 5, name: 'Service', index: 4, parentCode: 4 },
]

export function seedChoices({ put, day }: Kit) {
  const lookUps = (objArt: string, first: number, names: string) =>
    numbered(names, first).map((row, index) => ({
      ...row,
      lookUpCode: row.code,
      objArt,
      wert: index + 1,
      abgeschlossenStatus: 0,
    }))
  put('lookUp', [
    ...lookUps('PROJEKT_TYPE', 50, 'Kundenprojekt, Wartungsprojekt, Entwicklung, Internes Projekt'),
    ...lookUps('TICKET_KATEGORIE_2', 60, 'Mechanik, Elektrik, Software, Kaufmännisch'),
    ...lookUps(
      'TICKET_CHECKLISTENPUNKT',
      70,
      'Kunde zurückgerufen, Ursache gefunden, Ersatzteil bestellt, Kunde informiert',
    ),
    ...lookUps('KOSTENGRUPPEN', 80, 'Material, Fremdleistung, Fracht, Bürokosten'),
    ...lookUps('RESSOURCENKLASSEN', 90, 'Monteur, Konstrukteur, Programmierer'),
    ...lookUps('URLAUBS_ARTEN', 100, 'Sonderurlaub, Elternzeit, Bildungsurlaub'),
    ...lookUps('KRANKHEITS_ARTEN', 110, 'Krank, Kind krank, Kur'),
  ])
  put('topicSimple', numbered('Angebot, Auftrag, Technik, Reklamation, Wartung', 4))
  put(
    'documentClass',
    ['KUNDE', 'LIEFERANT', 'PROJEKT'].flatMap((sdObjType, kind) =>
      documentClasses.map((name, index) => ({ id: uuid(1, kind * 10 + index), name, sdObjType })),
    ),
  )
  put(
    'ticketKind',
    ticketKinds.map((name, index) => ({ iD: index + 1, name })),
  )
  put('ticketCategory1', numbered('Dringender Stillstand, Laufender Betrieb, Beratung'))
  put(
    'sprint',
    [-28, -14, 0, 14].map((start, index) => ({
      id: uuid(3, index),
      name: `Serviceplan ${index + 1}`,
      startDate: day(start),
      endDate: day(start + 13),
      completed: start < -14,
    })),
  )
  put('appointmentState', [
    { code: 1, name: 'Bestätigt', color: '#67b443', hexColorForeground: '#67b443', ausserHaus: false },
    { code: 2, name: 'Vorläufig', color: '#d9a931', hexColorForeground: '#d9a931', ausserHaus: false },
    { code: 3, name: 'Außer Haus', color: '#499ce0', hexColorForeground: '#499ce0', ausserHaus: true },
    { code: 4, name: 'Privat', color: '#8b90a0', hexColorForeground: '#8b90a0', ausserHaus: true },
  ])
  put(
    'salesOpportunityGroup',
    salesGroups.map(({ code, name, index }) => ({ code, name, index, level: 0 })),
  )
  put(
    'salesOpportunityRatingStatus',
    [
      ['Erstkontakt', 10],
      ['Bedarf geklärt', 30],
      ['Angebot liegt vor', 50],
      ['Verhandlung', 75],
      ['Mündlich zugesagt', 90],
    ].map(([name, ratingValue], index) => ({ id: uuid(4, index), name, ratingValue })),
  )
  put('unit', [
    ...numbered('Stk., m, kg, Psch., VE').map((unit) => ({ ...unit, faktor: 1, minuten: 0 })),
    { code: 6, name: 'Std.', faktor: 1, minuten: 60 },
  ])
  put(
    'vatRate',
    [19, 7, 0].map((satz, index) => ({ code: index + 1, satz, reihenfolge: index, deaktiviert: false })),
  )
  put('steuerschluessel', [
    { code: 1, steuerschluesselValue: 9, mwst: 19, notiz: 'Vorsteuer 19 %', kreditor: true },
    { code: 2, steuerschluesselValue: 8, mwst: 7, notiz: 'Vorsteuer 7 %', kreditor: true },
    { code: 3, steuerschluesselValue: 3, mwst: 19, notiz: 'Umsatzsteuer 19 %', kreditor: false },
    { code: 4, steuerschluesselValue: 0, mwst: 0, notiz: 'Ohne Steuer', kreditor: true },
  ])
  // Pounds have no exchange rate.
  put(
    'exchangeRate',
    [
      [1, 1],
      [2, 1.04],
      [3, 0.92],
    ].flatMap(([waehrungCode, kurs], index) =>
      [-365, -180, -1].map((offset, step) => ({
        code: index * 10 + step + 1,
        waehrungCode,
        kursDatum: day(offset),
        kurs: index ? Math.round((kurs! + step * 0.005) * 1e4) / 1e4 : 1,
      })),
    ),
  )
  put('costCenter', [
    { code: 3, nummer: 300, name: 'Montage und Service' },
    { code: 4, nummer: 400, name: 'Verwaltung' },
  ])
  put('ledgerAccount', [
    { code: 7, nummer: 4660, name: 'Reisekosten Arbeitnehmer', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 8, nummer: 4910, name: 'Porto und Fracht', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 9, nummer: 3100, name: 'Fremdleistungen', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 10, nummer: 4240, name: 'Gas, Strom, Wasser', art: 4, steuerschluessel: 9, deaktiviert: false },
    { code: 11, nummer: 3736, name: 'Erhaltene Skonti 19 % Vorsteuer', art: 8, deaktiviert: false },
  ])
}
