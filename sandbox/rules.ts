// The server's rules for saving and deleting: calculated values and reasons to refuse.
import { GraphQLError } from 'graphql'
import type { Context } from './context.ts'
import { withPayments } from './inboundInvoices.ts'
import { categories, projectCategories } from './seed/baseData.ts'
import type { Row } from './store.ts'

const text = (...parts: unknown[]) => parts.filter(Boolean).join(' ')

function numberIsFree(entity: string, row: Row, { store }: Context) {
  const holder = store.pointing(entity, 'nummer', row.nummer).find(({ code }) => code !== row.code)
  if (holder)
    throw new GraphQLError(`Die Nummer ${row.nummer} gibt es schon.`, {
      extensions: { code: 'BzObject_NumberAlreadyExist', data: { info: { Property: 'Nummer' } } },
    })
}

const partner = (entity: string, first: number) => (row: Row, context: Context) => {
  const { store, user } = context
  const created = { erstkontakt: new Date().toISOString(), personErstkontakt: store.get('user', user.code)?.zeichen }
  const next = { erloschen: 0, ...created, ...row, nummer: row.nummer || Math.max(first, highest(store, entity)) + 1 }
  numberIsFree(entity, next, context)
  return next
}

/** The highest number of an entity's records. Ignores letters in the numbers. */
export const highest = (store: Context['store'], entity: string, field = 'nummer') =>
  store.all(entity).reduce((last, row) => Math.max(last, Number(String(row[field]).replace(/\D/g, ''))), 0)

/** Entities whose records are stored in a list of another record. */
export const storedInside = ['checkListPosition']

/** Prepares a record before it is stored, by entity. */
export const beforeSave: Record<string, (row: Row, context: Context) => Row> = {
  customer: partner('customer', 10_000),
  supplier: (row, context) => ({
    ...partner('supplier', 70_000)(row, context),
    defaultAccount: context.store.all('ledgerAccount').find(({ nummer }) => nummer === row.standardkonto),
  }),
  contact: (row, { store }) => {
    const partner = row.sdObjType === 'LIEFERANT' ? 'supplier' : 'customer'
    if (!store.get(partner, row.geschaeftspartnerCode))
      throw new GraphQLError('Die Firma dieses Ansprechpartners gibt es nicht mehr.', {
        extensions: { code: 'NOT_FOUND' },
      })
    return { entlassen: false, ...row, anzeigename: text(row.vorname, row.name) }
  },
  document: (row, { user }) => ({
    datum: new Date().toISOString(),
    benutzerCode: user.code,
    infofensterName: '',
    ...row,
  }),
  salesOpportunities: (row) => ({ datumErstellt: new Date().toISOString(), ...row }),
  ticket: (row, { store, user }) => ({
    creationDate: new Date().toISOString(),
    benutzerCode: user.code,
    ...row,
    nummer: row.nummer || highest(store, 'ticket') + 1,
    // The position of the order.
    position: ((store.get('contract', row.bZObjMemberCode)?.positionen ?? []) as Row[]).find(
      ({ code }) => code === row.positionCode,
    ),
  }),
  travelReceipts: (row, { store }) => {
    const account = (number: unknown) => (number ? store.pointing('ledgerAccount', 'nummer', number)[0] : null)
    return {
      ...row,
      ausgabe: [row.betragBrutto1, row.betragBrutto2, row.betragBrutto3].reduce(
        (sum: number, gross) => sum + Number(gross ?? 0),
        0,
      ),
      // The stored fields are "sachkonto", "sachkonto1" and "sachkonto2", so their numbers are one lower.
      ledgerAccount1: account(row.sachkonto),
      ledgerAccount2: account(row.sachkonto1),
      ledgerAccount3: account(row.sachkonto2),
    }
  },
  project: (row, { store }) => {
    const parent = store.get('project', row.parentProjektCode)
    return {
      ...row,
      nummer: row.nummer || `P${highest(store, 'project') + 1}`,
      ...(parent && { projectAccessGroups: parent.projectAccessGroups }),
    }
  },
  timeTracking: (row, { store }) => ({
    ...row,
    sDObjMemberCode: row.sDObjMemberCode || store.get('project', row.projectCode)?.kundenCode,
    ticket: store.pointing('ticket', 'nummer', row.ticketNumber)[0] ?? null,
  }),
  // The real server replaces the addresses of embedded pictures here.
  eMail: (row) => ({ ...row, rewrittenBodyHtml: row.bodyHtml }),
  appointment: (row, { store }) => ({
    parentCode: 0,
    ...row,
    teilnehmer: ((row.teilnehmer ?? []) as Row[]).map((attendee) => withPerson(attendee, store)),
    ...(row.ganztags ? { fromAbsolute: midnight(row.datumVon), toAbsolute: midnight(row.datumBis, 1) } : {}),
  }),
}

/** Resources are stored as users of a special kind, but have their own field in an attendee. */
function withPerson(attendee: Row, store: Context['store']): Row {
  const person = store.get('user', attendee.benutzerCode)
  const isThing = person?.benutzerArt === 'RESSOURCE'
  return { ...attendee, benutzer: isThing ? null : person, ressource: isThing ? person : null }
}

/**
 * Returns midnight of the given day, plus some days. If the time contains an offset, its date is used, which is the day
 * of the sender.
 */
function midnight(moment: unknown, days = 0) {
  const [, day] = /^(.{10})T.*[+-]\d\d:\d\d$/.exec(String(moment)) ?? []
  const date = new Date(day ? `${day}T00:00` : String(moment))
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).toISOString()
}

/** Updates other records after a save. */
export const afterSave: Record<string, (row: Row, context: Context) => void> = {
  // Every attendee, including resources, has a copy in their calendar. A change to one copy changes all of them.
  appointment(row, { store, user }) {
    const by = { by: user.code }
    const first = store.get('appointment', row.parentCode)
    const { code, benutzerCode: owner } = first
      ? store.put('appointment', { ...row, code: first.code, benutzerCode: first.benutzerCode, parentCode: 0 }, by)
      : row
    const copies = store.pointing('appointment', 'parentCode', code)
    const people = ((row.teilnehmer ?? []) as Row[])
      .map(({ benutzerCode }) => benutzerCode)
      .filter((user) => user && user !== owner)
    for (const copy of copies.slice())
      if (!people.includes(copy.benutzerCode)) store.remove('appointment', copy.code, user.code)
    for (const benutzerCode of people) {
      const copy = copies.find((copy) => copy.benutzerCode === benutzerCode)
      if (!copy || copy.code !== row.code)
        store.put('appointment', { ...row, code: copy?.code, benutzerCode, parentCode: code }, by)
    }
  },
  /** The positions are stored in their checklist. */
  checkListPosition(row, { store, user }) {
    const checkList = store.all('checkList').find(({ positionen }) => (positionen as Row[]).some(isSame))
    function isSame({ code }: Row) {
      return code === row.code
    }
    const positionen = (checkList?.positionen as Row[])?.map((position) =>
      isSame(position) ? Object.assign(row, { ...position, ...row }) : position,
    )
    if (checkList) store.put('checkList', { ...checkList, positionen }, { by: user.code })
  },
  contact(row, { store, user }) {
    const entity = row.sdObjType === 'LIEFERANT' ? 'supplier' : 'customer'
    const partner = store.get(entity, row.geschaeftspartnerCode)
    if (!row.hauptansprechpartner || !partner || partner.hauptansprechpartnerCode === row.code) return
    const former = store.get('contact', partner.hauptansprechpartnerCode)
    if (former && former.sdObjType === row.sdObjType)
      store.put('contact', { ...former, hauptansprechpartner: false }, { by: user.code })
    store.put(entity, { ...partner, hauptansprechpartnerCode: row.code }, { by: user.code })
  },
}

const hasPayments = ({ payments }: Row) =>
  (payments as Row[] | undefined)?.length ? 'Es gibt schon Zahlungen, der Beleg kann nicht gelöscht werden.' : undefined
const isFrozen = ({ eingefroren, nummer }: Row) =>
  eingefroren ? `Beleg ${nummer} ist eingefroren und kann nicht gelöscht werden.` : undefined

/** Deletes or updates other records after a deletion. */
export const afterDelete: Record<string, (row: Row, context: Context) => void> = {
  // Deleting one copy of an appointment deletes all of them.
  appointment({ code, parentCode }, { store, user }) {
    const first = parentCode || code
    for (const copy of store.pointing('appointment', 'parentCode', first).slice())
      store.remove('appointment', copy.code, user.code)
    store.remove('appointment', first, user.code)
  },
}

/** Returns why a record cannot be deleted. */
export const whyNotDelete: Record<string, (row: Row, context: Context) => string | undefined> = {
  customer: ({ code }, { store }) =>
    store.pointing('project', 'kundenCode', code).length
      ? 'Zu diesem Kunden gibt es Projekte, er kann nicht gelöscht werden.'
      : undefined,
  project: ({ code }, { store }) =>
    store.pointing('project', 'parentProjektCode', code).length
      ? 'Das Projekt hat Unterprojekte und kann nicht gelöscht werden.'
      : undefined,
  article: ({ code }, { store }) =>
    store.all('offer').some(({ positionen }) => (positionen as Row[]).some(({ artikelCode }) => artikelCode === code))
      ? 'Der Artikel steht in Angeboten und kann nicht gelöscht werden.'
      : undefined,
  inboundInvoice: hasPayments,
  ra: hasPayments,
  contract: isFrozen,
  deliveryNote: isFrozen,
  invoice: isFrozen,
}

type IdChange = { add?: unknown[]; remove?: unknown[] }
/** Adds and removes list entries that are identified by their key only. */
const changed = (
  rows: unknown,
  { add = [], remove = [] }: IdChange,
  key: string,
  make: (id: unknown) => Row | null,
) => [...((rows ?? []) as Row[]).filter((row) => !remove.includes(row[key])), ...add.flatMap((id) => make(id) ?? [])]

/** Relations that need more than a change of a list. The name includes the entity if several entities use it. */
export const relationActions: Record<string, (old: Row, change: any, context: Context) => Row> = {
  'inboundInvoice.payments': (old, { add, modify, delete: gone }, { store, sandbox, user }) => {
    const paid = ((old.payments ?? []) as Row[]).filter(({ code }) => !gone?.includes(code))
    const payment = (
      known: Row | undefined,
      { code, benutzerCode, buchungsDatum, summe, notiz, sachkontoCode }: Row,
    ) => ({
      __typename: 'InboundInvoicePayment',
      inboundInvoiceCode: old.code,
      ...known,
      code: code ?? sandbox.nextNumber(),
      userCode: benutzerCode,
      user: store.get('user', benutzerCode),
      bookingDate: buchungsDatum,
      amount: summe,
      text: notiz,
      ledgerAccountCode: sachkontoCode,
      ledgerAccount: store.get('ledgerAccount', sachkontoCode),
      ledgerAccountNumber: store.get('ledgerAccount', sachkontoCode)?.nummer,
    })
    const payments = [
      ...paid.map((known) => {
        const change = modify?.find(({ code }: Row) => code === known.code)
        return change ? payment(known, change) : known
      }),
      // The default is a payment from the bank account by the current user.
      ...(add ?? []).map((row: Row) => payment(undefined, { benutzerCode: user.code, sachkontoCode: 6, ...row })),
    ]
    return { payments, ...withPayments({ ...old, payments }) }
  },
  postIt: ({ postIt }, { set }, { user, sandbox }) => ({
    postIt: set
      ? {
          __typename: 'PostIt',
          code: (postIt as Row | null)?.code ?? sandbox.nextNumber(),
          datum: new Date().toISOString(),
          body: set.body,
          userCode: user.code,
        }
      : null,
  }),
  // Entries without a code are new ratings.
  ratings: ({ ratings }, { set }, { sandbox }) => ({
    ratings: [
      ...((ratings ?? []) as Row[]).map((known) => ({ ...known, ...set.find(({ code }: Row) => code === known.code) })),
      ...set
        .filter(({ code }: Row) => !code)
        .map((rating: Row) => ({ __typename: 'SalesOpportunityRating', ...rating, code: sandbox.nextNumber() })),
    ],
  }),
  topic: (_, { set }, { store }) => ({ themenZuordnungen: set ? [store.get('topicSimple', set)] : [] }),
  projectAccessGroups: ({ projectAccessGroups }, change, { store }) => ({
    projectAccessGroups: changed(projectAccessGroups, change, 'code', (id) => store.get('projectAccessGroup', id)),
  }),
  projectCategories: ({ categoriesAssigned }, { add = [], remove }, { sandbox }) => {
    const codes = add.map(({ categoryCode }: Row) => categoryCode)
    return {
      categoriesAssigned: changed(categoriesAssigned, { add: codes, remove }, 'kategorieCode', (code) => {
        const category = projectCategories.find(({ kategorieCode }) => kategorieCode === code)
        return category ? { __typename: 'KategorieZuordnung', markCode: sandbox.nextNumber(), ...category } : null
      }),
    }
  },
  checklistMarks: ({ checklist, iD }, { check, uncheck }, { user, sandbox }) => ({
    checklist: changed(checklist, { add: check, remove: uncheck }, 'lookupCode', (lookupCode) => ({
      __typename: 'TicketChecklisteMark',
      code: sandbox.nextNumber(),
      lookupCode,
      date: new Date().toISOString(),
      benutzerCode: user.code,
      ticketId: iD,
    })),
  }),
  // The first file belongs to the document itself. Each further one becomes a document below it.
  fileContents: (_, files, context) => (files[0] ? fileOf(files[0], context) : {}),
  fileContent: (_, file, context) => fileOf(file, context),
  // Moves a receipt to the open travel expense report of this supplier, unless it is already in one of theirs.
  supplierCode: ({ reisekostenabrechnungcode }, supplier, { store, user }) => {
    const isOpen = ({ sDObjType, sDObjmemberCode, abschlussBCode }: Row) =>
      sDObjType === 'LIEFERANT' && sDObjmemberCode === supplier && !abschlussBCode
    const journey = () =>
      store.all('travelExpenses').findLast(isOpen) ??
      store.put(
        'travelExpenses',
        { datum: new Date().toISOString(), bCode: user.code, sDObjType: 'LIEFERANT', sDObjmemberCode: supplier },
        { by: user.code },
      )
    const isTheirs = store.get('travelExpenses', reisekostenabrechnungcode)?.sDObjmemberCode === supplier
    return { reisekostenabrechnungcode: isTheirs ? reisekostenabrechnungcode : journey().code }
  },
}

/** Effects of relations that need the key of the saved record. */
export const afterRelation: Record<string, (saved: Row, change: any, context: Context) => void> = {
  fileContents(saved, files, context) {
    for (const file of files.slice(1))
      context.store.put(
        'document',
        { ...saved, code: undefined, documentParentCode: saved.code, ...fileOf(file, context) },
        { by: context.user.code },
      )
  },
}

function fileOf({ tempFileId, templateCode, targetfileName, bodyHtml }: Row, { sandbox }: Context): Row {
  const name = String(targetfileName ?? 'Dokument')
  const fileInfos = tempFileId
    ? sandbox.files.infos(String(tempFileId), name)
    : sandbox.files.sample(/\.\w+$/.test(name) ? name : `${name}.docx`, Number(templateCode))
  return { dateiPfad: name, fileInfos, ...(bodyHtml != null && { notizHtml: String(bodyHtml).trim() }) }
}

export type RelationRule = {
  /** The field that contains the list. */
  field: string
  /** The key with which changes refer to an entry. */
  key: string
  /** Converts a change to a stored entry. */
  row: (change: Row) => Row
}

/** Relations whose changes use other field names than the stored list. */
export const relationRules: Record<string, RelationRule> = {
  bankAccounts: {
    field: 'bankverbindungen',
    key: 'code',
    row: ({
      accountowner,
      mainBank,
      mandateRefNo,
      mandateDate,
      sEPACreditorID,
      sortCode,
      bankAccountNumber,
      ledger,
      ...rest
    }) => ({
      ...rest,
      kontoinhaber: accountowner,
      hauptbank: mainBank,
      mandatsReferenznummer: mandateRefNo,
      mandatsDatum: mandateDate,
      sEPAGlaeubigerID: sEPACreditorID,
      bankleitzahl: sortCode,
      kontonummer: bankAccountNumber,
      sachkonto: ledger,
    }),
  },
  categoryMarks: {
    field: 'kategorieZuordnungen',
    key: 'kategorieCode',
    row: ({ categoryCode, note }) => ({
      ...categories.find(({ kategorieCode }) => kategorieCode === categoryCode),
      kategorieCode: categoryCode,
      zuordnungNotiz: note,
    }),
  },
  defaultErpTexts: { field: 'defaultErpTexts', key: 'textType', row: (change) => change },
}
