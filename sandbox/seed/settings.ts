// The data that the client replicates: options, page layouts and the JSON schemas of the forms.
import { ObjectTypeByEntity } from '../../src/model/objectTypes.ts'
import { documentKinds } from '../erp.ts'
import { definitionOf, inServerWords } from '../model.ts'
import type { Row, Store } from '../store.ts'
import type { Kit } from './kit.ts'

export function seedSettings({ put, later, tenant }: Kit, store: Store) {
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
  put('generalSettings', [
    { code: 1, name: 'LeitwährungCode', wert: 1 },
    { code: 2, name: 'Beginn Geschäftsjahr', wert: 4 },
  ])
  // The company's own labels for projects.
  put('setting', [
    {
      name: 'Projekt-Captions',
      settingType: 'GLOBAL',
      value: JSON.stringify({
        CaptionProjektleiterIntern: 'Projektleitung',
        CaptionProjektleiterExtern: 'Leitung beim Kunden',
        CaptionDatum1: 'Projekt-Beginn',
        CaptionDatum4: 'Projekt-Ende',
        CaptionDatum2: 'Montage-Beginn',
        CaptionDatum3: 'Montage-Ende',
      }),
    },
  ])
  // Trade documents are created at the first access, so their schema uses a separate example.
  const exampleOf = (entity: string) =>
    documents.includes(entity) ? inServerWords(entity, documentHead) : (store.all(entity)[0] ?? {})
  later('entitySchema', () =>
    Object.entries(requiredFields).map(([entity, required]) => ({
      objectType: ObjectTypeByEntity[entity] ?? 'KUNDENANSPRECHPARTNER',
      entityName: definitionOf(entity).remote.fragmentName,
      mandantenCode: tenant,
      databaseType: 'SQL',
      jsonSchema: (schemas[entity] ??= JSON.stringify(
        schemaOf(exampleOf(entity), required, documents.includes(entity)),
      )),
    })),
  )
}

const documents: string[] = Object.values(documentKinds)
/** The records with a JSON schema, and their required fields. */
export const requiredFields: Record<string, string[]> = {
  ...Object.fromEntries(documents.map((kind) => [kind, ['Notiz']])),
  customer: ['Name'],
  supplier: ['Name'],
  project: ['Name'],
  task: ['Titel'],
  note: ['Titel'],
  appointment: ['Titel', 'DatumVon'],
  contact: ['Name'],
  callMemo: ['Titel'],
  ticket: ['Titel'],
  salesOpportunities: ['Name'],
  document: [],
  letter: [],
  inboundInvoice: ['Datum'],
  travelReceipts: ['Datum'],
  textBuildingBlock: ['Name'],
  eMailTemplate: ['Name'],
  eMailSignature: ['Name'],
}

const documentHead = {
  number: 1,
  contractNumber: 1,
  note: '',
  yourSign: '',
  ourSign: '',
  date: '2026-01-01T00:00:00Z',
  contractDate: '2026-01-01T00:00:00Z',
  paymentDeadline: 1,
  skonto: 1,
  skontoDurationDays: 1,
  businessPartnerText: '',
  deliveryNoteNumber: '',
  frozen: false,
  isClosed: false,
}

type Widget = [entityTypeName: string, title: string, columns: object[], doneWhen?: object, filters?: object[]]
const date = { accessor: 'date', type: 'date' }
const text = (accessor: string) => ({ accessor, primary: true })
const user = { accessor: 'user.shortName', modifiers: ['uppercase'] }
const value = { accessor: 'value', type: 'number' }

const mailColumns = [{ accessor: 'kind', type: 'email-kind' }, date, text('subject')]
const withoutDrafts = [{ kind: { $nin: ['ENTWURF', 'ENTWURF_HTML'] } }]

const crm: Widget[] = [
  ['Aufgabe', 'COMMON.TASK', [date, text('title'), user], { status: { $eq: 'ERLEDIGT' } }],
  ['Ticket', 'COMMON.TICKET', [{ ...date, accessor: 'creationDate' }, text('title')], { status1: { $eq: 'ERLEDIGT' } }],
  ['Termin', 'COMMON.APPOINTMENT', [{ ...date, accessor: 'startDate' }, text('title'), user]],
  ['EMail', 'COMMON.EMAIL', mailColumns, undefined, withoutDrafts],
  ['Notiz', 'COMMON.NOTE', [date, text('title'), user]],
  ['Telefonat', 'COMMON.CALLMEMO', [date, text('title'), user]],
  ['Brief', 'COMMON.LETTER', [date, text('note')]],
  ['Dokument', 'COMMON.DOCUMENT', [date, text('note')]],
]
const erp: Widget[] = [
  ['Angebot', 'COMMON.OFFER', [date, text('note'), value]],
  ['Auftrag', 'COMMON.CONTRACT', [{ ...date, accessor: 'contractDate' }, text('note'), value]],
  ['Lieferschein', 'COMMON.DELIVERYNOTE', [date, text('note')]],
  ['Rechnung', 'COMMON.INVOICE', [date, text('note'), value]],
]
const purchasing: Widget[] = [
  ['Bestellung', 'COMMON.ORDER', [date, text('note')]],
  ['Eingangsrechnung', 'COMMON.INBOUNDINVOICE', [date, text('note')]],
]

const layoutOf = (layoutType: string) => [
  groupOf(layoutType, 'CRM', crm),
  groupOf(layoutType, 'ERP', layoutType === 'LIEFERANT' ? purchasing : erp),
]

const groupOf = (layoutType: string, name: string, widgets: Widget[]) => ({
  id: `${layoutType}-${name}`,
  collapsed: false,
  type: 'custom',
  name,
  widgets: widgets.map(([entityTypeName, title, columns, doneWhen, filters = []]) => ({
    id: `${layoutType}-${entityTypeName}`,
    title,
    type: 'EntityList',
    config: {
      entities: [
        {
          entityTypeName,
          filters,
          sortField: (columns as { accessor: string; type?: string }[]).find(({ type }) => type === 'date')!.accessor,
          ui: {
            columns,
            rowModifiers: doneWhen
              ? [{ type: 'StyleModifier', rules: [{ condition: doneWhen, styles: ['done'] }] }]
              : [],
          },
        },
      ],
    },
  })),
})

/** Shared by all sandboxes of a process, because they are always the same. */
const schemas: Record<string, string> = {}

/**
 * Creates a JSON schema from the types of an example. As on the real server, property names start with a capital
 * letter.
 */
function schemaOf(example: Row, required: string[], isDocument: boolean) {
  const properties = Object.entries(example).flatMap(([name, value]) => {
    const type = { string: 'string', number: 'number', boolean: 'boolean' }[typeof value as string]
    const serverName = name[0]!.toUpperCase() + name.slice(1)
    return type && name !== '__typename'
      ? [
          [
            serverName,
            {
              // The server's schema requires a number for documents, although the server assigns it itself.
              type: isDocument && /^(Nummer|LieferscheinNummer)$/.test(serverName) ? type : [type, 'null'],
              ...(required.includes(serverName) && { minLength: 1 }),
              // Only notes, similar texts and subjects with text marks can be long. Discounts are limited to 100%.
              ...(type === 'string' &&
                !/Notiz|Text|Html|Body|Betreff|beschreibung/i.test(serverName) && { maxLength: 255 }),
              ...(/^(Skonto2?|Rabatt2|Rabattvorschlag|Provision)$/.test(serverName) && { minimum: 0, maximum: 100 }),
              ...(/^\d{4}-\d\d-\d\dT/.test(String(value)) && { format: 'date-time' }),
            },
          ],
        ]
      : []
  })
  return { type: 'object', required, properties: Object.fromEntries(properties) }
}
