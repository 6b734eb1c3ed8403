// Draft copies of ERP documents: every operation answers the whole recalculated document.
import { GraphQLError } from 'graphql'
import { type Context, type OwnFields, own } from '../context.ts'
import { definitionOf } from '../model.ts'
import type { Row } from '../store.ts'

const kinds: Record<string, { entity: string; argument: string; input: string }> = {
  KALKULATION: { entity: 'calculation', argument: 'kalkulation', input: 'InputKalkulation' },
  ANGEBOT: { entity: 'offer', argument: 'angebot', input: 'InputAngebot' },
  AUFTRAG: { entity: 'contract', argument: 'auftrag', input: 'InputAuftrag' },
  BESTELLUNG: { entity: 'order', argument: 'bestellung', input: 'InputBestellung' },
  LIEFERSCHEIN: { entity: 'deliveryNote', argument: 'lieferschein', input: 'InputLieferschein' },
  BEDARFSANFORDERUNG: { entity: 'demand', argument: 'bedarf', input: 'InputBedarfsanforderung' },
  RECHNUNG: { entity: 'invoice', argument: 'rechnung', input: 'InputRechnung' },
  EINGANGSLIEFERSCHEIN: {
    entity: 'inboundDeliveryNote',
    argument: 'eingangslieferschein',
    input: 'InputEingangslieferschein',
  },
}

type Draft = { id: string; name: string; bzObjType: string; data: Row & { positionen: Row[] } }
const drafts = new WeakMap<object, Map<string, Draft>>()
const draftsOf = ({ sandbox }: Context) => drafts.get(sandbox) ?? drafts.set(sandbox, new Map()).get(sandbox)!

const cents = (value: number) => Math.round(value * 100) / 100

function recalculate(draft: Draft): Draft {
  const { data } = draft
  data.positionen.forEach((position, index) => {
    const { anzahl, einzelpreis, rabatt, mwst } = position as Record<string, number | undefined>
    position.index = index
    position.gesamtpreis = cents((anzahl ?? 0) * (einzelpreis ?? 0) * (1 - (rabatt ?? 0) / 100))
    position.gesamtpreisBrutto = cents((position.gesamtpreis as number) * (1 + (mwst ?? 19) / 100))
  })
  const sum = (field: string) =>
    cents(data.positionen.reduce((total, position) => total + Number(position[field] ?? 0), 0))
  Object.assign(data, { wert: sum('gesamtpreis'), bruttowert: sum('gesamtpreisBrutto') })
  return draft
}

const change = (args: string, act: (draft: Draft, args: any, context: Context) => void) =>
  own(args, (given, context) => {
    const draft = draftsOf(context).get(given.id)
    if (!draft)
      throw new GraphQLError('Die Arbeitskopie gibt es nicht mehr.', { extensions: { code: 'SHADOW_NOT_FOUND' } })
    act(draft, given, context)
    return recalculate(draft)
  })

const fields: OwnFields = {
  createShadowBzObject: own(({ type, sdObjType, sdObjMemberCode, bzObjMemberCode, apCode }, context) => {
    const { store, user } = context
    const { entity } = kinds[type]!
    const stored = bzObjMemberCode ? store.get(entity, bzObjMemberCode) : null
    const data = structuredClone(
      stored ?? {
        datum: new Date().toISOString(),
        benutzerCode: user.code,
        nummer: '',
        ...(sdObjType === 'PROJEKT'
          ? { projektCode: sdObjMemberCode }
          : {
              hauptadresseCompanyCode: sdObjMemberCode,
              hauptadresseCompanyType: sdObjType,
              hauptadresseApCode: apCode,
            }),
      },
    ) as Draft['data']
    data.__typename = definitionOf(entity).remote.fragmentName
    data.positionen ??= []
    const draft: Draft = { id: crypto.randomUUID(), name: '', bzObjType: type, data }
    draftsOf(context).set(draft.id, draft)
    return recalculate(draft)
  }),

  modifyShadowBzObject: change(
    `id ID!, ${Object.values(kinds)
      .map(({ argument, input }) => `${argument} ${input}`)
      .join(', ')}, promptResult [InputPromptResult]`,
    (draft, args) => Object.assign(draft.data, args[kinds[draft.bzObjType]!.argument]),
  ),

  modifyShadowBzObjectAddPosition: change(
    'id ID!, positionsArt ErpPositionsArt!, artikelCode Int, artikelCodes [Int], anzahl Decimal, bomStyle InsertBomStyle, defaultText String, index Int, altId String',
    ({ data }, { positionsArt, artikelCode, anzahl, defaultText, index, altId }, { sandbox, store }) => {
      const article = artikelCode ? store.get('article', artikelCode) : null
      const position = {
        __typename: 'Position',
        code: sandbox.nextNumber(),
        positionsArt,
        altId,
        anzahl: anzahl ?? 1,
        mwst: 19,
        artikelCode,
        kurztext: article?.kurztext ?? defaultText ?? '',
        artikelNummer: article?.nummer,
        einzelpreis: article?.preis ?? 0,
      }
      data.positionen.splice(index ?? data.positionen.length, 0, position)
    },
  ),

  modifyShadowBzObjectModifyPosition: change('id ID!, position InputPosition!', ({ data }, { position }) => {
    Object.assign(data.positionen.find(({ code }) => code === position.code) ?? {}, position)
  }),

  modifyShadowBzObjectRemovePosition: change(
    'id ID!, positionCode Int!, positionCodes [Int]',
    ({ data }, { positionCode, positionCodes }) => {
      data.positionen = data.positionen.filter(({ code }) => ![positionCode, ...(positionCodes ?? [])].includes(code))
    },
  ),

  modifyShadowBzObjectMovePosition: change(
    'id ID!, positionCode Int!, newIndex Int!',
    ({ data }, { positionCode, newIndex }) => {
      const from = data.positionen.findIndex(({ code }) => code === positionCode)
      if (from >= 0) data.positionen.splice(newIndex, 0, ...data.positionen.splice(from, 1))
    },
  ),

  persistShadowBzObject: change(
    'id ID!, removeShadowBzObject Boolean, attachements InputErpAnhangAttachementsRelation, relations BzObjectRelation',
    (draft, _, { store, user }) => {
      const { entity } = kinds[draft.bzObjType]!
      draft.data.nummer ||= `${draft.bzObjType.slice(0, 2)}-${store.all(entity).length + 1}`
      draft.data.code = store.put(entity, structuredClone(draft.data), { by: user.code }).code
    },
  ),

  deleteShadowBzObject: own('id ID!', ({ id }, context) => draftsOf(context).delete(id)),
}
export default fields
