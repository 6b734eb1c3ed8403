import { type ApolloClient, gql } from '@apollo/client'
import { type AnyRecord, type AnyShape, buildFieldSpecs } from '../../data/request.ts'
import { mapInputToApi } from '../../data/save.ts'
import { type CopyOperation, changeCopy, readCopy, withoutEmptyDates } from '../document/copyRequests.ts'
import { type Change, type DraftDocument, type DraftRow, serverIndex } from '../document/draftCopy.ts'
import { MAX_NUMBER } from '../document/operations.ts'
import type { Copies } from '../document/useCopySource.ts'
import { bookingFields, invoiceFields, linkedDocuments } from './invoiceFields.ts'

/** Of what the server makes a copy: of a stored invoice, or of a new one of a supplier, which may be for a project. */
type InvoiceOrigin = { invoiceId: number } | { supplierId: number; projectId?: number }

/** Higher rates are slips. */
export const HIGHEST_VAT = 29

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
} as const satisfies Record<string, CopyOperation>
type Operation = keyof typeof operations

const copied: AnyShape = { ...invoiceFields, buchungen: [bookingFields] }
const stored: AnyShape = { ...copied, ...linkedDocuments }
/** A save answers as which invoice the copy was stored. */
const shapes: { [operation in Operation]?: AnyShape } = { create: stored, save: { ...copied, id: null } }

const withRows = ({ buchungen, ...head }: AnyRecord): DraftDocument => ({ ...head, positionList: buchungen ?? [] })

async function run(client: ApolloClient, operation: Operation, variables: object) {
  const fields = buildFieldSpecs({ id: null, data: shapes[operation] ?? copied }, 'modifyShadowREResult')
  const { id, data } = await changeCopy(client, operations[operation], fields, variables)
  return { id, data: withRows(data) }
}

async function read(client: ApolloClient, id: string) {
  const fields = buildFieldSpecs({ data: copied }, 'shadowRe')
  const copy = await readCopy(client, ['GetShadowRe', 'getShadowRe', 'id ID'], fields, id)
  if (!copy?.data) throw new Error('The copy is gone.')
  return withRows(copy.data)
}

/** How incoming invoices are calculated by the server while one writes them. */
export const invoiceCopies: Copies<InvoiceOrigin> = {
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
  remove: (client, id) =>
    client.mutate({ mutation: DELETE, variables: { id }, context: { batch: false, background: true } }),
  send: (client, { id, data }) => {
    let linked = { order: data.order, inboundDeliveryNote: data.inboundDeliveryNote }
    return async (change, rows) => {
      if (change.kind !== 'head') return sendRowChange(client, id, change, rows)
      const { order = linked.order, inboundDeliveryNote = linked.inboundDeliveryNote, ...values } = change.values
      linked = { order, inboundDeliveryNote }
      // It stays as typed, as what the server refuses does, and the form says what is wrong.
      if (values.rNumber > MAX_NUMBER) throw new Error('The server cannot keep so high a number.')
      // The server wants all of them to be named with every change.
      const relations = { assignedOrders: idsOf(order), assignedDeliveryNotes: idsOf(inboundDeliveryNote) }
      const invoiceData = mapInputToApi('inboundInvoice', withoutEmptyDates(values, optionalDates))
      return (await run(client, 'head', { id, invoiceData, relations })).data
    }
  },
}

const optionalDates = ['plannedDeliveryDate', 'deliveryDate', 'skontoDate', 'skonto2Date']
const idsOf = (records: AnyRecord[] | null | undefined) => (records ?? []).map(({ id }) => id)

async function sendRowChange(client: ApolloClient, id: string, change: RowChange, rows: readonly DraftRow[]) {
  const idOf = (key: string) => rows.find((row) => row.key === key)?.id
  const ask = async (operation: Operation, variables: object) =>
    (await run(client, operation, { id, ...variables })).data
  switch (change.kind) {
    case 'add': {
      // Only the answer may have been lost, and the empty line be there.
      const found = change.isRepeated && newLineIn(await read(client, id), rows)
      const line = found || newLineIn(await ask('add', {}), rows)
      if (!line) throw new Error('Could not find the newly created booking.')
      return ask('edit', { line: bookingToInput({ ...change.values, id: line.id }) })
    }
    case 'edit':
      if (change.values.vat > HIGHEST_VAT) throw new Error('There is no such rate.')
      return ask('edit', { line: bookingToInput({ ...change.values, id: idOf(change.row) }) })
    case 'remove': {
      let copy = change.isRepeated ? await read(client, id) : undefined
      // Only the answer may have been lost, and the line be gone.
      for (const lineCode of change.rows.map(idOf))
        if (!copy || copy.positionList.some((line) => line.id === lineCode)) copy = await ask('remove', { lineCode })
      return copy ?? read(client, id)
    }
    case 'move':
      // It is the operation of documents with positions, whose answer has no place for an invoice.
      await client.mutate({
        mutation: MOVE,
        variables: { id, positionId: idOf(change.row), index: serverIndex(rows, change.row, change.before) },
        context: { batch: false },
      })
      return read(client, id)
    case 'rebuild':
      return ask('add', { fromOrders: change.orders, fromDeliveryNotes: change.deliveryNotes, recreate: true })
    case 'save':
      return ask('save', { removeShadowBzObject: false, ...change.with })
  }
}
type RowChange = Exclude<Change, { kind: 'head' }>

const newLineIn = ({ positionList }: DraftDocument, known: readonly DraftRow[]) =>
  positionList.findLast((line) => !known.some(({ id }) => id === line.id))

const idFields = {
  konto: 'ledgerAccountId',
  costCenter: 'costCenterId',
  project: 'projectId',
  costGroup: 'costGroupId',
} as const

/** A line in the server's words. Of records only the ids travel; 0 takes one away. */
function bookingToInput(booking: AnyRecord) {
  const ids = Object.entries(idFields).flatMap(([record, id]) =>
    record in booking ? [[id, booking[record]?.id ?? 0]] : [],
  )
  return mapInputToApi('rELedgerAccountSplit', { ...booking, ...Object.fromEntries(ids) })
}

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
