// Drafts of incoming invoices: the header and the bookings.
import { GraphQLError } from 'graphql'
import { type Context, type OwnFields, own } from '../context.ts'
import { bankDetailsOf } from '../documentHead.ts'
import { draftStore } from '../draftStore.ts'
import { changeList } from '../generic.ts'
import { noteChanges } from '../history.ts'
import { withPayments } from '../inboundInvoices.ts'
import { cents, moved, ratesOf, sumOf } from '../positions.ts'
import { highest } from '../rules.ts'
import type { Row, Store } from '../store.ts'
import { settingOf } from './replication.ts'

type Invoice = Row & { buchungen: Row[] }
/** If `isBooked` is true, the invoice amount is the sum of the bookings. Otherwise a part is not booked yet. */
type Draft = { id: string; data: Invoice; isBooked: boolean; generatedLineCodes: number[] }
const drafts = draftStore<Draft>()

const totalOf = (lines: Row[], field: string) => sumOf(lines.map((line) => Number(line[field] ?? 0)))

function calculated(draft: Draft, data: Invoice): Draft {
  const gross = totalOf(data.buchungen, 'anteilDM')
  const sums = draft.isBooked
    ? { rBetrag: gross, grossAmount: gross, summe: gross, rMwst: totalOf(data.buchungen, 'mwstBetrag') }
    : {}
  return { ...draft, data: { ...data, ...sums } }
}

/** Calculates the other amounts of a booking. The one that the user has entered last stays. */
function booked(line: Row, values: Row, store: Store): Row {
  const next = { ...line, ...values }
  const konto = store.get('ledgerAccount', next.sachkontoCode)
  // The account determines the tax key of a booking that has none.
  if ('sachkontoCode' in values && !('steuerschluessel' in values) && !line.steuerschluessel)
    next.steuerschluessel = konto?.steuerschluessel ?? 0
  if (next.steuerschluessel !== line.steuerschluessel && !('mwst' in values))
    next.mwst = store.all('steuerschluessel').find((key) => key.steuerschluesselValue === next.steuerschluessel)?.mwst
  const factor = 1 + Number(next.mwst ?? 0) / 100
  if ('anteilDM' in values) next.valueNet = cents(Number(next.anteilDM) / factor)
  else next.anteilDM = cents(Number(next.valueNet ?? 0) * factor)
  return {
    ...next,
    mwstBetrag: cents(Number(next.anteilDM) - Number(next.valueNet ?? 0)),
    konto,
    kostenstelle: store.get('costCenter', next.kostenstelleCode),
    projekt: store.get('project', next.projektCode),
    kostengruppe: store.get('lookUp', next.kostengruppeCode),
  }
}

/** Creates the bookings for orders and delivery notes: one for each tax rate. */
const linesFrom = (documents: Row[], nextNumber: () => number, store: Store) =>
  documents.flatMap((document) =>
    ratesOf(document.positionen as Row[]).map(({ rate, net }) =>
      booked(
        newLine(nextNumber()),
        {
          sachkontoCode: PURCHASES,
          mwst: rate,
          steuerschluessel: rate === 19 ? 9 : rate === 7 ? 8 : 0,
          valueNet: net,
          notiz: document.notiz,
          projektCode: document.projektCode,
        },
        store,
      ),
    ),
  )
const PURCHASES = 4
const newLine = (code: number): Row => ({ __typename: 'RESachkontenSplit', code, valueNet: 0, notiz: '' })

const documentsOf = (store: Store, kind: string, codes: number[] | null | undefined) =>
  (codes ?? []).flatMap((code): Row[] => {
    const row = store.get(kind, code)
    return row ? [row] : []
  })

function newInvoice({ sdObjMemberCode, projectCode }: Row, { store, user }: Context): Invoice {
  const supplier = store.get('supplier', sdObjMemberCode)
  const now = new Date().toISOString()
  const days = Number(supplier?.zahlungsfrist ?? 30)
  const discount = Number(supplier?.skonto ?? 0) && {
    skontoProzent: supplier?.skonto,
    skontoTg: supplier?.skontofrist,
    skontoDatum: new Date(Date.parse(now) + Number(supplier?.skontofrist) * DAY).toISOString(),
  }
  return {
    belegart: 'EINGANGSRECHNUNG',
    datum: now,
    eingangsDatum: now,
    creationDate: now,
    paymentTermDays: days,
    faelligDatum: new Date(Date.parse(now) + days * DAY).toISOString(),
    sDObjMemberCode: sdObjMemberCode,
    projektCode: projectCode ?? 0,
    benutzerCode: user.code,
    createdByUserCode: user.code,
    waehrungCode: 1,
    kurs: 1,
    zahlungsCode: supplier?.zahlungsCode,
    ...discount,
    bezahltSumme: 0,
    paid: false,
    payments: [],
    belege: [],
    bestellungen: [],
    eingangslieferscheine: [],
    buchungen: [],
  }
}

/**
 * Moves a booking. The client uses the same operation as for positions of documents. Returns undefined if the id
 * belongs to one of those.
 */
export function moveBooking({ id, positionCode, newIndex }: Row, context: Context) {
  const draft = drafts.find(String(id), context)
  if (!draft) return undefined
  const buchungen = moved(draft.data.buchungen, positionCode, Number(newIndex))
  const { data: _, ...copy } = drafts.add({ ...draft, data: { ...draft.data, buchungen } }, context)
  return copy
}

const DAY = 864e5
/** Keeps the due date and the payment term consistent. The term starts on the day of receipt. */
function withDueDate(data: Invoice, changes: Row): Invoice {
  const [received, due] = [data.eingangsDatum, data.faelligDatum].map((date) => Date.parse(String(date)))
  if ('faelligDatum' in changes) return { ...data, paymentTermDays: Math.round((due! - received!) / DAY) }
  if (!('paymentTermDays' in changes || 'eingangsDatum' in changes) || data.paymentTermDays == null) return data
  return { ...data, faelligDatum: new Date(received! + Number(data.paymentTermDays) * DAY).toISOString() }
}

/** Converts the amounts of a new invoice from its currency to the company's own. */
function inOwnCurrency(data: Invoice, { store }: Context): Invoice {
  const rates = store.all('exchangeRate').filter(({ waehrungCode }) => waehrungCode === data.waehrungCode)
  const newest = rates.sort((a, b) => String(b.kursDatum).localeCompare(String(a.kursDatum)))[0]
  const rate = Number(newest?.kurs ?? 1)
  if (data.code || rate === 1) return data
  const buchungen = data.buchungen.map((line): Row => {
    const [valueNet, anteilDM] = [line.valueNet, line.anteilDM].map((amount) => cents(Number(amount ?? 0) * rate))
    return { ...line, valueNet, anteilDM, mwstBetrag: cents(anteilDM! - valueNet!) }
  })
  return { ...data, buchungen, rBetragFremd: data.rBetrag, kurs: Math.round(1e4 / rate) / 1e4 }
}

/** Closes the linked orders and delivery notes, unless the user has turned this off. */
function closeLinked({ bestellungen, eingangslieferscheine }: Row, context: Context) {
  const { store, user } = context
  if (settingOf('tnw2.inboundInvoice.CloseConnectedObjects', true, context)?.value === 'false') return
  const linked = { order: bestellungen, inboundDeliveryNote: eingangslieferscheine }
  for (const [kind, documents] of Object.entries(linked))
    for (const { code } of (documents ?? []) as Row[]) {
      const document = store.get(kind, code)
      if (document && !document.abgeschlossen)
        store.put(kind, { ...document, eingefroren: true, abgeschlossen: true }, { by: user.code })
    }
}

const fields: OwnFields = {
  createShadowRe: own((given, context) => {
    const stored = given.reCode ? context.store.get('inboundInvoice', given.reCode) : null
    if (given.reCode && !stored)
      throw new GraphQLError('Die Rechnung gibt es nicht mehr.', { extensions: { code: 'NOT_FOUND' } })
    const data = (stored ?? newInvoice(given, context)) as Invoice
    const isBooked = totalOf(data.buchungen, 'anteilDM') === Number(data.rBetrag ?? 0)
    const draft = { id: crypto.randomUUID(), data, isBooked, generatedLineCodes: [] }
    return drafts.add(calculated(draft, data), context)
  }),

  modifyShadowRe: drafts.change(
    'id ID!, invoiceData InputEingangsrechnung!, relations InputEingangsrechnungRelation',
    (draft, { invoiceData, relations }, { store }) => {
      const { assignedOrders, assignedDeliveryNotes } = relations ?? {}
      const data = withDueDate({ ...draft.data, ...invoiceData }, invoiceData)
      return calculated(draft, {
        ...data,
        // The key of the stored invoice. Drafts of new invoices do not have one yet.
        code: draft.data.code,
        bankverbindung: bankDetailsOf(store, 'LIEFERANT', data.sDObjMemberCode, data.bankverbindungCode),
        ...(assignedOrders && { bestellungen: documentsOf(store, 'order', assignedOrders) }),
        ...(assignedDeliveryNotes && {
          eingangslieferscheine: documentsOf(store, 'inboundDeliveryNote', assignedDeliveryNotes),
        }),
      })
    },
  ),

  modifyShadowReAddBuchung: drafts.change(
    'id ID!, fromDeliveryNotes [Int], fromOrders [Int], recreate Boolean',
    (draft, { fromDeliveryNotes, fromOrders, recreate }, { store, sandbox }) => {
      const sources = [
        ...documentsOf(store, 'order', fromOrders),
        ...documentsOf(store, 'inboundDeliveryNote', fromDeliveryNotes),
      ]
      const added = recreate ? linesFrom(sources, sandbox.nextNumber, store) : [newLine(sandbox.nextNumber())]
      return calculated(
        { ...draft, isBooked: draft.isBooked || recreate, generatedLineCodes: added.map(({ code }) => Number(code)) },
        { ...draft.data, buchungen: [...(recreate ? [] : draft.data.buchungen), ...added] },
      )
    },
  ),

  modifyShadowREModifyLine: drafts.change(
    'id ID!, line InputRESachkontenSplit!',
    (draft, { line: values }, { store }) =>
      calculated(draft, {
        ...draft.data,
        buchungen: draft.data.buchungen.map((line) => (line.code === values.code ? booked(line, values, store) : line)),
      }),
  ),

  modifyShadowReRemoveBuchung: drafts.change('id ID!, lineCode Int!', (draft, { lineCode }) =>
    calculated(draft, { ...draft.data, buchungen: draft.data.buchungen.filter(({ code }) => code !== lineCode) }),
  ),

  persistShadowRe: drafts.change(
    'id ID!, removeShadowBzObject Boolean, attachments InputErpAnhangAttachementsRelation, receipts InputErpAnhangAttachementsRelation',
    (draft, { receipts }, context) => {
      const { store, user, sandbox, tenant } = context
      const { data } = calculated(draft, inOwnCurrency(draft.data, context))
      const holder = data.code ? sandbox.locks.holder(tenant, 'RECHNUNGSEINGAENGE', String(data.code)) : undefined
      if (holder && holder.code !== user.code)
        throw new GraphQLError(`Gesperrt durch ${holder.anzeigename}.`, { extensions: { code: 'LOCKED' } })
      const old = store.get('inboundInvoice', data.code)
      const belege = receipts ? changeList((data.belege ?? []) as Row[], receipts, 'file', context) : data.belege
      const saved = store.put(
        'inboundInvoice',
        {
          ...data,
          ...withPayments(data),
          belege,
          rNummer: data.rNummer || highest(store, 'inboundInvoice', 'rNummer') + 1,
        },
        { by: user.code },
      )
      if (old) noteChanges('inboundInvoice', old, saved, data, context)
      closeLinked(data, context)
      return { ...draft, data: saved as Invoice }
    },
  ),

  getShadowRe: own(({ id }, context) => drafts.find(id, context) ?? null),

  deleteShadowRe: own('id ID!', ({ id }, context) => drafts.drop(id, context)),
}
export default fields
