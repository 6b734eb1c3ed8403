import { type ApolloClient, gql } from '@apollo/client'
import { type AnyRecord, buildFieldSpecs } from '../../data/request.ts'
import { mapInputToApi } from '../../data/save.ts'
import { NIL_UUID } from '../../lib/text.ts'
import { type DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { withWholes } from '../positions/positionRows.ts'
import { headFields, kindRules, positionFields } from './documentShapes.ts'
import { type Change, type DraftDocument, type DraftRow, serverIndex } from './draftChanges.ts'
import { changeDraft, type DraftOperation, quietly, readDraft, withoutEmptyDates } from './draftRequests.ts'

/** What a draft is created from: a stored document, or a new one for a company or project. */
export type DraftOrigin =
  { documentId: number } | { for: 'customer' | 'supplier' | 'project'; forId: number; contactId?: number }

/** The highest document number that the server can store. */
export const MAX_NUMBER = 2 ** 31 - 1

const operationsOf = (kind: DocumentKind) =>
  ({
    create: [
      'CreateShadowBzObject',
      'createShadowBzObject',
      'type BzObjType!, sdObjType SdObjType, sdObjMemberCode Int, bzObjMemberCode Int, apCode Int',
    ],
    head: [
      'ModifyShadowBzObject',
      'modifyShadowBzObject',
      `id ID!, ${kindRules[kind].argument.join(' ')}, promptResult [InputPromptResult]`,
    ],
    add: [
      'ModifyShadowBzObjectAddPosition',
      'modifyShadowBzObjectAddPosition',
      'id ID!, positionsArt ErpPositionsArt!, artikelCode Int, artikelCodes [Int], bomStyle InsertBomStyle, defaultText String, index Int, altId String',
    ],
    edit: [
      'ModifyShadowBzObjectModifyPosition',
      'modifyShadowBzObjectModifyPosition',
      'id ID!, position InputPosition!',
    ],
    remove: [
      'ModifyShadowBzObjectRemovePosition',
      'modifyShadowBzObjectRemovePosition',
      'id ID!, positionCode Int!, positionCodes [Int]',
    ],
    move: [
      'ModifyShadowObjectMovePosition',
      'modifyShadowBzObjectMovePosition',
      'id ID!, positionCode Int!, newIndex Int!',
    ],
    save: [
      'PersistShadowBzObject',
      'persistShadowBzObject',
      'id ID!, removeShadowBzObject Boolean, attachements InputErpAnhangAttachementsRelation, relations BzObjectRelation',
    ],
  }) as const satisfies Record<string, DraftOperation>
type Operation = keyof ReturnType<typeof operationsOf>

/**
 * The fields of a draft. They do not include the id, because other components would mistake the draft for the document.
 */
const draftShape = (kind: DocumentKind) => ({
  ...headFields[kind],
  positionList: [positionFields[kind]] as const,
  customFieldList: [{ key: null, value: null }] as const,
})
/** The fields of the stored document, which the server also returns after a save. */
export const storedShape = (kind: DocumentKind) => ({ ...draftShape(kind), id: null })

const readPositions = (document: DraftDocument): DraftDocument => ({
  ...document,
  positionList: withWholes(document.positionList),
})

async function run(client: ApolloClient, operation: Operation, kind: DocumentKind, variables: object) {
  const document = operation === 'save' ? storedShape(kind) : draftShape(kind)
  const fields = buildFieldSpecs({ id: null, data: { [kind]: document } }, 'modifyShadowBzObjectResult')
  const context = operation === 'create' || operation === 'save' ? { batch: false } : undefined
  const { id, data } = await changeDraft(client, operationsOf(kind)[operation], fields, variables, context)
  return { id, data: readPositions(data as DraftDocument) }
}

export const createDraft = (client: ApolloClient, kind: DocumentKind, origin: DraftOrigin) =>
  run(client, 'create', kind, {
    type: ObjectTypeByEntity[kind],
    ...('documentId' in origin
      ? { bzObjMemberCode: origin.documentId }
      : { sdObjType: ObjectTypeByEntity[origin.for], sdObjMemberCode: origin.forId, apCode: origin.contactId }),
  })

export const deleteDraft = (client: ApolloClient, id: string) =>
  client.mutate({ mutation: DELETE, variables: { id }, context: quietly })

const DELETE = gql`
  mutation DeleteShadowBzObject($id: ID!) {
    deleteShadowBzObject(id: $id)
  }
`

export async function readDocument(client: ApolloClient, kind: DocumentKind, id: string) {
  const fields = buildFieldSpecs({ [kind]: draftShape(kind) }, 'shadowBzObject')
  const draft = await readDraft(client, ['GetShadowBzObject', 'getShadowBzObject', 'id ID'], fields, id)
  return draft ? readPositions(draft as DraftDocument) : undefined
}

/** Returns a function that sends a change to the server. */
export const sendChange =
  (client: ApolloClient, kind: DocumentKind, id: string) =>
  async (change: Change, rows: readonly DraftRow[]): Promise<DraftDocument> => {
    if (change.kind === 'rebuild') throw new Error('Positions are not made anew from other documents.')
    const { data } = await run(client, change.kind, kind, { id, ...variablesOf(kind, change, rows) })
    return data
  }

function variablesOf(kind: DocumentKind, change: Exclude<Change, { kind: 'rebuild' }>, rows: readonly DraftRow[]) {
  const idOf = (key: string) => rows.find((row) => row.key === key)?.id
  switch (change.kind) {
    case 'head':
      return {
        [kindRules[kind].argument[0]]: headInput(kind, change.values),
        ...(change.answers.length && { promptResult: change.answers }),
      }
    case 'add': {
      const at = change.before === undefined ? -1 : rows.findIndex(({ key }) => key === change.before)
      const { positionKind, articleId, bomStyle, defaultText } = change.values
      return {
        positionsArt: positionKind,
        bomStyle,
        defaultText,
        artikelCode: articleId,
        // The server only accepts articles without a record in this list.
        ...(articleId === 0 && { artikelCodes: [0] }),
        index: at < 0 ? undefined : at,
        altId: change.row,
      }
    }
    case 'edit':
      return { position: mapInputToApi('position', { ...change.values, id: idOf(change.row) }) }
    case 'remove': {
      const [positionCode, ...positionCodes] = change.rows.map(idOf)
      return { positionCode, positionCodes }
    }
    case 'move':
      return { positionCode: idOf(change.row), newIndex: serverIndex(rows, change.row, change.before) }
    case 'save': {
      const { signature } = change
      // The nil UUID removes the stored signature.
      const relations = signature !== undefined && { setSignatureFromTempFile: signature?.id ?? NIL_UUID }
      // The form continues with the draft after saving.
      return { removeShadowBzObject: false, ...change.with, ...(relations && { relations }) }
    }
  }
}

const optionalDates = [
  'contractStartDate',
  'deliveryDate',
  'dispositionEnd',
  'dispositionStart',
  'outgoingDeliveryDate',
  'serviceEndDate',
  'serviceStartDate',
  'validUntilDate',
]

function headInput(kind: DocumentKind, values: AnyRecord) {
  const { number } = recordKinds[kind]
  // The number stays in the form, which shows the error as if the server had refused it.
  if (values[number] > MAX_NUMBER) throw new Error('The server cannot keep so high a number.')
  const { costCenterNumber } = values
  return {
    ...mapInputToApi(kind, withoutEmptyDates(values, optionalDates)),
    ...(costCenterNumber !== undefined && { costCenterNumber }),
  }
}
