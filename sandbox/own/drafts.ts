// Drafts of documents. Every operation returns the whole recalculated document.
import { GraphQLError } from 'graphql'
import { recordKinds } from '../../src/model/kinds.ts'
import { bomPositions, positionOf, priceOf, type Terms, withAccounts } from '../articles.ts'
import { type Context, type OwnFields, own } from '../context.ts'
import { changedHead, newHead } from '../documentHead.ts'
import { draftStore } from '../draftStore.ts'
import { type DocumentType, documentKinds, headSums } from '../erp.ts'
import { changeList } from '../generic.ts'
import { noteChanges } from '../history.ts'
import { definitionOf } from '../model.ts'
import { moved, recalculated, removed } from '../positions.ts'
import { highest } from '../rules.ts'
import type { Row } from '../store.ts'
import { moveBooking } from './invoiceDrafts.ts'

/** The argument with the changed header fields, for each kind of document. */
const headArguments: Record<DocumentType, string> = {
  KALKULATION: 'kalkulation InputKalkulation',
  ANGEBOT: 'angebot InputAngebot',
  AUFTRAG: 'auftrag InputAuftrag',
  BESTELLUNG: 'bestellung InputBestellung',
  LIEFERSCHEIN: 'lieferschein InputLieferschein',
  BEDARFSANFORDERUNG: 'bedarf InputBedarfsanforderung',
  RECHNUNG: 'rechnung InputRechnung',
  EINGANGSLIEFERSCHEIN: 'eingangslieferschein InputEingangslieferschein',
}

type Document = Row & { positionen: Row[] }
type Draft = { id: string; bzObjType: DocumentType; data: Document; createdCodes: number[] }
const drafts = draftStore<Draft>()

/** Recalculates the document. */
function calculated(draft: Draft, data: Document): Draft {
  const positionen = recalculated(data.positionen)
  return { ...draft, data: { ...data, positionen, ...headSums(documentKinds[draft.bzObjType]!, positionen) } }
}

/** Defines an operation that changes a draft. */
const change = (args: string, act: (draft: Draft, args: any, context: Context) => Partial<Document>) =>
  drafts.change(args, (draft, given, context) => {
    const changes = act(draft, given, context)
    const known = new Set(draft.data.positionen.map(({ code }) => code))
    const createdCodes = (changes.positionen ?? []).flatMap(({ code }) => (known.has(code) ? [] : [Number(code)]))
    return calculated({ ...draft, createdCodes }, { ...draft.data, ...changes })
  })

const movePosition = change('', ({ data: { positionen } }, { positionCode, newIndex }) => ({
  positionen: moved(positionen, positionCode, newIndex),
}))

const termsOf = ({ bzObjType, data }: Draft, { store }: Context): Terms => {
  const customer = data.hauptadresseCompanyType === 'KUNDE' && store.get('customer', data.hauptadresseCompanyCode)
  return {
    buys: recordKinds[documentKinds[bzObjType]!].isPurchase,
    priceGroup: data.preisgruppe,
    isTaxFree: !!customer && (customer.steuer || 'INLAND') !== 'INLAND',
  }
}

const fields: OwnFields = {
  createShadowBzObject: own((given, context) => {
    const { type, bzObjMemberCode } = given
    const kind = documentKinds[type]!
    const stored = bzObjMemberCode ? context.store.get(kind, bzObjMemberCode) : newHead(kind, given, context)
    if (!stored) throw new GraphQLError('Den Beleg gibt es nicht mehr.', { extensions: { code: 'NOT_FOUND' } })
    const data = {
      __typename: definitionOf(kind).remote.fragmentName,
      ...stored,
      positionen: (stored.positionen ?? []) as Row[],
    }
    const draft = { id: crypto.randomUUID(), bzObjType: type as DocumentType, data, createdCodes: [] }
    return drafts.add(calculated(draft, data), context)
  }),

  modifyShadowBzObject: change(
    `id ID!, ${Object.values(headArguments).join(', ')}, promptResult [InputPromptResult]`,
    (draft, args, context) => {
      const { bzObjType, data } = draft
      const values: Row = args[headArguments[bzObjType].split(' ')[0]!] ?? {}
      const said = (type: string) =>
        args.promptResult?.some((answer: Row) => answer.type === type && answer.result === 'YES')
      const next = changedHead(documentKinds[bzObjType]!, data, values, context) as Document
      if ('preisgruppe' in values && said('BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE')) {
        const terms = termsOf({ ...draft, data: next }, context)
        next.positionen = next.positionen.map((position) => {
          const article = context.store.get('article', position.artikelCode)
          return article ? { ...position, einzelpreis: priceOf(article, terms, context.store) } : position
        })
      }
      if ('costCenterNumber' in values && said('BZ_OBJECT_CHANGE_POSITIONS_COST_CENTER'))
        next.positionen = next.positionen.map((position) =>
          edited(position, { kostenstelleNummer: values.costCenterNumber }, context),
        )
      return next
    },
  ),

  modifyShadowBzObjectAddPosition: change(
    'id ID!, positionsArt ErpPositionsArt!, artikelCode Int, artikelCodes [Int], anzahl Decimal, bomStyle InsertBomStyle, defaultText String, index Int, altId String',
    (draft, { positionsArt, artikelCode, anzahl, bomStyle, defaultText, index, altId }, context) => {
      const { positionen } = draft.data
      // The request was repeated because the response was lost. The position already exists.
      if (altId && positionen.some((position) => position.altId === altId)) return {}
      const { store, sandbox } = context
      const article = artikelCode ? store.get('article', artikelCode) : null
      const terms = termsOf(draft, context)
      const text = defaultText ?? article?.name ?? ''
      const rows: Row[] =
        article && positionsArt === 'STUECKLISTE'
          ? bomPositions(article, bomStyle, terms, store, sandbox.nextNumber)
          : article && positionsArt === 'STANDARD'
            ? [positionOf(article, terms, store)]
            : [{ kurztext: text, langtext: text, ...(positionsArt === 'STANDARD' && freePosition(terms)) }]
      const [first, ...others] = rows
      const added = [{ positionsArt, ...first, altId, ...(anzahl != null && { anzahl }) }, ...others].map(
        (row): Row => ({
          __typename: draft.bzObjType === 'EINGANGSLIEFERSCHEIN' ? 'Wareneingang' : 'Position',
          code: sandbox.nextNumber(),
          posCode: 0,
          originalCode: 0,
          customFields: [],
          ...row,
        }),
      )
      return { positionen: positionen.toSpliced(index ?? positionen.length, 0, ...added) }
    },
  ),

  modifyShadowBzObjectModifyPosition: change(
    'id ID!, position InputPosition!',
    ({ data: { positionen } }, { position }, context) => {
      if (!positionen.some(({ code }) => code === position.code))
        throw new GraphQLError('Die Position gibt es nicht mehr.', { extensions: { code: 'NOT_FOUND' } })
      return {
        positionen: positionen.map((row) => (row.code === position.code ? edited(row, position, context) : row)),
      }
    },
  ),

  modifyShadowBzObjectRemovePosition: change(
    'id ID!, positionCode Int!, positionCodes [Int]',
    ({ data: { positionen } }, { positionCode, positionCodes }) => ({
      positionen: removed(positionen, [positionCode, ...(positionCodes ?? [])]),
    }),
  ),

  modifyShadowBzObjectMovePosition: own(
    'id ID!, positionCode Int!, newIndex Int!',
    (given, context) => moveBooking(given, context) ?? movePosition.resolve(given, context),
  ),

  persistShadowBzObject: change(
    'id ID!, removeShadowBzObject Boolean, attachements InputErpAnhangAttachementsRelation, relations BzObjectRelation',
    ({ bzObjType, data }, { attachements, relations }, context) => {
      const { store, user, sandbox, tenant } = context
      const kind = documentKinds[bzObjType]!
      const holder = data.code ? sandbox.locks.holder(tenant, bzObjType, String(data.code)) : undefined
      if (holder && holder.code !== user.code)
        throw new GraphQLError(`Gesperrt durch ${holder.anzeigename}.`, { extensions: { code: 'LOCKED' } })
      const old = store.get(kind, data.code)
      const number = data.nummer || highest(store, kind) + 1
      const signature = relations?.setSignatureFromTempFile
      const saved = store.put(
        kind,
        {
          ...data,
          nummer: number,
          ...('auftragsNummer' in data && { auftragsNummer: data.auftragsNummer || String(number) }),
          ...(attachements && {
            erpAnhaenge: changeList((data.erpAnhaenge ?? []) as Row[], attachements, 'erpAttachment', context),
          }),
          ...(signature && { signature: signatureOf(signature, context) }),
        },
        { by: user.code },
      )
      if (old) noteChanges(kind, old, saved, data, context)
      return saved
    },
  ),

  getShadowBzObject: own(({ id }, context) => drafts.find(id, context)?.data ?? null),

  deleteShadowBzObject: own('id ID!', ({ id }, context) => drafts.drop(id, context)),
}
export default fields

/** The values of a position without an article. */
const freePosition = ({ isTaxFree }: Terms) => ({
  anzahl: 1,
  einheit: 'Stk.',
  einzelpreis: 0,
  mwst: isTaxFree ? 0 : 19,
})

/** Applies the user's changes to a position. */
function edited(position: Row, values: Row, { store }: Context): Row {
  const next = withAccounts({ ...position, ...values }, Object.keys(values), store)
  // The client sends the total weight.
  if ('gewicht' in values && Number(next.anzahl)) next.einzelgewicht = Number(values.gewicht) / Number(next.anzahl)
  return next
}

/** The nil UUID removes the signature. */
const signatureOf = (tempFileId: string, { sandbox }: Context): Row | null =>
  /^[0-]+$/.test(tempFileId)
    ? null
    : {
        __typename: 'Datei',
        code: sandbox.nextNumber(),
        dateienType: 'DOCUMENT_SIGNATURE',
        name: 'Unterschrift.png',
        fileInfos: sandbox.files.infos(tempFileId),
      }
