/*
 * Turns the changes of an invoice draft into GraphQL requests and the answers back into draft
 * documents. `send` is called once per draft and returns a function that handles changes of the
 * head itself and hands those of rows to `sendRowChange`. Both use `run`, which selects the fields
 * to ask for and renames the booking list to `positionList`. A move cannot get the invoice that
 * way and reads the draft afterwards. The linked documents are remembered between calls, because
 * answers to changes do not contain them.
 */
import { type ApolloClient, gql } from '@apollo/client'
import { type AnyRecord, type AnyShape, buildFieldSpecs } from '../../data/request.ts'
import { mapInputToApi } from '../../data/save.ts'
import { MAX_NUMBER } from '../document/documentOperations.ts'
import { type Change, type DraftDocument, type DraftRow, serverIndex } from '../document/draftChanges.ts'
import { changeDraft, type DraftOperation, quietly, readDraft, withoutEmptyDates } from '../document/draftRequests.ts'
import type { Drafts } from '../document/useDraftSource.ts'
import { bookingFields, invoiceFields, linkedDocuments } from './invoiceFields.ts'

/** What a draft is created from: a stored invoice, or a new one for a supplier and optionally a project. */
type InvoiceOrigin = { invoiceId: number } | { supplierId: number; projectId?: number }

/** Higher tax rates are typing errors. */
export const HIGHEST_VAT = 29

/**
 * Each entry holds the name of the mutation, the field it calls and its variables. `add` serves
 * two kinds of change: without further variables it adds one line, and with `recreate` it rebuilds
 * the lines from orders and delivery notes.
 */
const operations = {
  create: ['CreateShadowRe', 'createShadowRe', 'reCode Int, sdObjMemberCode Int, projectCode Int'],
  head: [
    'ModifyShadowRe',
    'modifyShadowRe',
    'id ID!, invoiceData InputEingangsrechnung!, relations InputEingangsrechnungRelation',
  ],
  add: [
    'ModifyShadowBzObjectAddBooking',
    'modifyShadowReAddBuchung',
    'id ID!, fromDeliveryNotes [Int], fromOrders [Int], recreate Boolean',
  ],
  edit: ['ModifyShadowBzObjectModifyPosition', 'modifyShadowREModifyLine', 'id ID!, line InputRESachkontenSplit!'],
  remove: ['ModifyShadowBzObjectRemoveBooking', 'modifyShadowReRemoveBuchung', 'id ID!, lineCode Int!'],
  save: [
    'PersistShadowRe',
    'persistShadowRe',
    'id ID!, removeShadowBzObject Boolean, receipts InputErpAnhangAttachementsRelation',
  ],
} as const satisfies Record<string, DraftOperation>
type Operation = keyof typeof operations

const draftShape: AnyShape = { ...invoiceFields, buchungen: [bookingFields] }
const stored: AnyShape = { ...draftShape, ...linkedDocuments }
/** The answer to a save includes the id of the stored invoice. */
const shapes: { [operation in Operation]?: AnyShape } = { create: stored, save: { ...draftShape, id: null } }

/**
 * A missing booking list becomes an empty one, so `positionList` is always set.
 */
const withRows = ({ buchungen, ...head }: AnyRecord): DraftDocument => ({ ...head, positionList: buchungen ?? [] })

async function run(client: ApolloClient, operation: Operation, variables: object) {
  const fields = buildFieldSpecs({ id: null, data: shapes[operation] ?? draftShape }, 'modifyShadowREResult')
  // Errors of other operations are shown in the fields or rows.
  const isTold = operation === 'create' || operation === 'save' || 'recreate' in variables
  // Adding a single line sends no `recreate`, so only a rebuild matches the last condition above.
  // The other operations pass no context of their own.
  const context = isTold ? { batch: false } : undefined
  const { id, data } = await changeDraft(client, operations[operation], fields, variables, context)
  return { id, data: withRows(data) }
}

/**
 * Returns undefined if there is no data for the draft, and leaves it to the caller whether that is
 * an error.
 */
async function read(client: ApolloClient, id: string) {
  const fields = buildFieldSpecs({ data: draftShape }, 'shadowRe')
  const draft = await readDraft(client, ['GetShadowRe', 'getShadowRe', 'id ID'], fields, id)
  return draft?.data ? withRows(draft.data) : undefined
}

export const invoiceDrafts: Drafts<InvoiceOrigin> = {
  entity: 'inboundInvoice',
  stored,
  create: (client, origin) =>
    run(
      client,
      'create',
      'invoiceId' in origin
        ? { reCode: origin.invoiceId }
        : { sdObjMemberCode: origin.supplierId, projectCode: origin.projectId },
    ),
  read,
  originOf: (invoiceId) => ({ invoiceId }),
  remove: (client, id) => client.mutate({ mutation: DELETE, variables: { id }, context: quietly }),
  send: (client, { id, data }) => {
    // Starts with the links loaded by `create`, the only operation whose shape includes them.
    let linked = { order: data.order, inboundDeliveryNote: data.inboundDeliveryNote }
    return async (change, rows) => {
      if (change.kind !== 'head') return sendRowChange(client, id, change, rows)
      // The defaults apply only to undefined. A change that leaves out `order` keeps the last
      // known orders, while null or an empty list removes them all.
      const { order = linked.order, inboundDeliveryNote = linked.inboundDeliveryNote, ...values } = change.values
      // Stored before the request, so the next change of the head names these links even if this
      // one fails.
      linked = { order, inboundDeliveryNote }
      // The number stays in the form, which shows the error as if the server had refused it.
      if (values.rNumber > MAX_NUMBER) throw new Error('The server cannot keep so high a number.')
      // The server requires all linked documents with every change.
      const relations = { assignedOrders: idsOf(order), assignedDeliveryNotes: idsOf(inboundDeliveryNote) }
      const invoiceData = mapInputToApi('inboundInvoice', withoutEmptyDates(values, optionalDates))
      return (await run(client, 'head', { id, invoiceData, relations })).data
    }
  },
}

/**
 * Only these dates are passed on as optional. An emptied `skontoDate`, for example, is sent as
 * null.
 */
const optionalDates = ['plannedDeliveryDate', 'deliveryDate', 'skontoDate', 'skonto2Date']
const idsOf = (records: AnyRecord[] | null | undefined) => (records ?? []).map(({ id }) => id)

/**
 * Rows are known by key in the draft and by id on the server, so `rows` must be the state in which
 * the changed rows already have their ids. Every case returns the whole invoice as it is after the
 * change.
 */
async function sendRowChange(client: ApolloClient, id: string, change: RowChange, rows: readonly DraftRow[]) {
  const idOf = (key: string) => rows.find((row) => row.key === key)?.id
  const ask = async (operation: Operation, variables: object) =>
    (await run(client, operation, { id, ...variables })).data
  switch (change.kind) {
    case 'add':
      return ask('add', {})
    case 'edit':
      if (change.values.vat > HIGHEST_VAT) throw new Error('There is no such rate.')
      return ask('edit', { line: bookingToInput({ ...change.values, id: idOf(change.row) }) })
    case 'remove': {
      // The mutation takes one line at a time. The requests run in sequence, and the answer to the
      // last one is returned because only it lacks all the removed lines.
      const [first, ...others] = change.rows.map(idOf)
      let invoice = await ask('remove', { lineCode: first })
      for (const lineCode of others) invoice = await ask('remove', { lineCode })
      return invoice
    }
    case 'move': {
      // This operation belongs to documents with positions and cannot return an invoice, so the draft is read
      // afterwards.
      await client.mutate({
        mutation: MOVE,
        variables: { id, positionId: idOf(change.row), index: serverIndex(rows, change.row, change.before) },
        context: quietly,
      })
      const invoice = await read(client, id)
      // `read` may find nothing, but the caller needs an invoice to go on with.
      if (!invoice) throw new Error('The draft is gone.')
      return invoice
    }
    case 'rebuild':
      return ask('add', { fromOrders: change.orders, fromDeliveryNotes: change.deliveryNotes, recreate: true })
    // `change.with` is spread last, so it can add variables and also override the default before
    // it.
    case 'save':
      return ask('save', { removeShadowBzObject: false, ...change.with })
  }
}
type RowChange = Exclude<Change, { kind: 'head' }>

/**
 * Maps each record of a booking to the name under which its id is sent. A new record field needs
 * an entry here, or its id is not set.
 */
const idFields = {
  konto: 'ledgerAccountId',
  costCenter: 'costCenterId',
  project: 'projectId',
  costGroup: 'costGroupId',
} as const

/** Converts a booking line to the server's input. Records are sent as ids; 0 removes one. */
function bookingToInput(booking: AnyRecord) {
  // A field that is absent stays absent, so an edit touches only what was changed. With `konto: {
  // id: 4 }` and `costGroup: null`, the ids are 4 and 0, and nothing is added for the project.
  const ids = Object.entries(idFields).flatMap(([record, id]) =>
    record in booking ? [[id, booking[record]?.id ?? 0]] : [],
  )
  return mapInputToApi('rELedgerAccountSplit', { ...booking, ...Object.fromEntries(ids) })
}

/**
 * Asks only for the id, so the moved lines have to come from the read that follows.
 */
const MOVE = gql`
  mutation ModifyShadowObjectMovePosition($id: ID!, $positionId: Int!, $index: Int!) {
    modifyShadowBzObjectMovePosition(id: $id, positionCode: $positionId, newIndex: $index) {
      id
    }
  }
`
const DELETE = gql`
  mutation DeleteShadowRe($id: ID!) {
    deleteShadowRe(id: $id)
  }
`
