// The header of a document: its initial values, and the values that depend on a changed field.
import { GraphQLError } from 'graphql'
import type { Context } from './context.ts'
import { definitionOf, inServerWords } from './model.ts'
import type { Row, Store } from './store.ts'

const lines = (...texts: unknown[]) => texts.filter(Boolean).join('\n')

type Records = Pick<Store, 'get'>
const companyOf = (store: Records, type: unknown, code: unknown) =>
  store.get(type === 'LIEFERANT' ? 'supplier' : 'customer', code)

/** Finds a bank account, which is stored in the record of its company. */
export const bankDetailsOf = (store: Store, type: unknown, company: unknown, code: unknown) =>
  ((companyOf(store, type, company)?.bankverbindungen ?? []) as Row[]).find((bank) => bank.code === code) ?? null

/** The text of an address as printed on the document. */
function addressOf(store: Records, type: unknown, company: unknown, contact: unknown) {
  const row = companyOf(store, type, company)
  const person = store.get('contact', contact)
  if (!row) return ''
  return lines(
    // Private customers have their first name in the second field.
    ...(row.privatkunde ? [[row.firma2, row.firma1].filter(Boolean).join(' ')] : [row.firma1, row.firma2, row.firma3]),
    person && `${store.get('salutation', person.anredeCode)?.anredeName ?? ''} ${person.anzeigename}`.trim(),
    row.strasse,
    `${row.plz ?? ''} ${row.ort ?? ''}`.trim(),
  )
}

const addresses = ['hauptadresse', 'nebenadresse1', 'nebenadresse2', 'nebenadresse3']
const placeFields = (place: string) => ['CompanyType', 'CompanyCode', 'ApCode'].map((field) => place + field)
const addressText = (place: string, head: Row, store: Records) => {
  const [type, company, contact] = placeFields(place).map((field) => head[field])
  // 0 removes the company and its address.
  return company == null ? {} : { [`${place}Text`]: addressOf(store, type, company, contact) }
}
/** The texts of all addresses of a document. */
export const addressTexts = (head: Row, store: Records): Row =>
  Object.assign({}, ...addresses.map((place) => addressText(place, head, store)))

const courseOf = (store: Store, currency: unknown) =>
  store
    .all('exchangeRate')
    .filter(({ waehrungCode }) => waehrungCode === currency)
    .sort((a, b) => String(b.kursDatum).localeCompare(String(a.kursDatum)))[0]

/** The terms of payment that a kind of payment sets. */
export const paymentTerms = (store: Records, payment: unknown) => {
  const kind = store.get('paymentKind', payment)
  return {
    skonto: kind?.skontoProzent,
    skontoDurationDays: kind?.skontoTage,
    skonto2: kind?.skonto2Prozent,
    skontoDurationDays2: kind?.skonto2Tage,
    paymentDeadline: kind?.zahlungsziel,
  }
}

/** The terms of payment that are agreed with a company. Each one takes precedence over that of the kind of payment. */
const agreedTerms = (company: Row | null | undefined) =>
  Object.fromEntries(
    Object.entries({
      skonto: company?.skonto,
      skontoDurationDays: company?.skontofrist,
      skonto2: company?.skonto2,
      skontoDurationDays2: company?.skonto2Frist,
      paymentDeadline: company?.zahlungsfrist,
    }).filter(([, value]) => value != null),
  )

const textKinds: Partial<Record<string, string>> = {
  offer: 'OFFER',
  contract: 'ORDER',
  deliveryNote: 'DELIVERY_NOTE',
  invoice: 'INVOICE',
  order: 'BOOKING',
  demand: 'DEMAND',
  inboundDeliveryNote: 'DELIVERY_NOTE',
}
/** The usual text of a company on this kind of document. */
const usualText = (company: Row | null | undefined, kind: string, place: 'HEADER' | 'CLOSING') =>
  ((company?.defaultErpTexts ?? []) as Row[]).find(({ textType }) => textType === `${textKinds[kind]}_${place}`)?.text

/** The subject of a new document: a company, or a project with its customer. */
type Subject = { sdObjType?: string; sdObjMemberCode?: number; apCode?: number }

export function newHead(kind: string, { sdObjType, sdObjMemberCode, apCode }: Subject, { store, user }: Context): Row {
  const project = sdObjType === 'PROJEKT' ? store.get('project', sdObjMemberCode) : null
  const type = project ? 'KUNDE' : sdObjType
  const companyId = project ? project.kundenCode : sdObjMemberCode
  const company = companyOf(store, type, companyId)
  const contactId = apCode || company?.hauptansprechpartnerCode || 0
  const now = new Date().toISOString()
  const paymentId = company?.zahlungsCode ?? company?.zahlungCode
  const currencyId = company?.waehrungCode ?? 1
  const head = inServerWords(kind, {
    number: null,
    contractNumber: null,
    date: now,
    contractDate: now,
    userId: user.code,
    ourSign: user.zeichen,
    businessPartnerType: type,
    businessPartnerId: companyId,
    contactId,
    businessPartnerText: addressOf(store, type, companyId, contactId),
    projectId: project?.code ?? 0,
    currencyId,
    course: courseOf(store, currencyId)?.kurs ?? null,
    courseDate: now,
    // Suppliers have their own price group.
    priceGroupId: type === 'LIEFERANT' ? 1 : (company?.preisgruppe ?? 1),
    languageId: company?.sprachCode ?? 0,
    deliveryKindId: company?.lieferungsArtCode,
    paymentId,
    ...paymentTerms(store, paymentId),
    ...agreedTerms(company),
    rtfHeadText: usualText(company, kind, 'HEADER'),
    rtfFooterText: usualText(company, kind, 'CLOSING'),
    isClosed: false,
    frozen: false,
    paid: false,
    ra: false,
    status1: false,
  })
  return { ...head, sprache: store.get('baseDataLanguage', company?.sprachCode ?? 0) }
}

const refusal = (message: string, code: string, Property: string) =>
  new GraphQLError(message, { extensions: { code, data: { info: { Property } } } })

const numberFields = ['nummer', 'auftragsNummer']

function checkNumber(kind: string, values: Row, own: unknown, store: Store) {
  for (const field of numberFields) {
    const number = values[field]
    if (!number) continue
    if (Number(number) > 2 ** 31 - 1) throw refusal(`${number} ist zu groß.`, 'INVALID_VALUE', field)
    // Some numbers are stored as texts.
    const other = store.all(kind).find((row) => String(row[field]) === String(number) && row.code !== own)
    if (other) throw refusal(`Die Nummer ${number} gibt es schon.`, 'BzObject_NumberAlreadyExist', field)
  }
}

/** Applies changed fields and updates the values that depend on them. */
export function changedHead(kind: string, old: Row, values: Row, { store }: Context): Row {
  checkNumber(kind, values, old.code, store)
  const next: Row = { ...old, ...values }
  const has = (...names: string[]) => names.some((name) => name in values)
  for (const place of addresses)
    if (has(...placeFields(place)) && !has(`${place}Text`)) Object.assign(next, addressText(place, next, store))
  if (has('waehrungCode')) {
    const course = courseOf(store, next.waehrungCode)
    Object.assign(next, { kurs: course?.kurs ?? null, kursDatum: course?.kursDatum ?? null })
  }
  if (has('zahlungCode')) Object.assign(next, inServerWords(kind, paymentTerms(store, next.zahlungCode)), values)
  if (has('bankverbindungCode', 'hauptadresseCompanyCode')) {
    const { hauptadresseCompanyType: type, hauptadresseCompanyCode: company, bankverbindungCode: code } = next
    next.bankverbindung = bankDetailsOf(store, type, company, code)
  }
  if (has('costCenterNumber')) {
    const costCenter = store.all('costCenter').find(({ nummer }) => nummer === Number(values.costCenterNumber))
    next.kostenstelleCode = costCenter?.code ?? 0
    delete next.costCenterNumber
  }
  if (has('customFields')) next.customFields = withFields(old.customFields, values.customFields)
  return next
}

/** Merges changed custom fields, because the client sends only those. */
function withFields(known: unknown, changed: unknown): Row[] {
  const changes = changed as Row[]
  const { fragmentName: __typename } = definitionOf('customField').remote
  return [
    ...((known ?? []) as Row[]).filter(({ key }) => !changes.some((change) => change.key === key)),
    ...changes.map((change) => ({ __typename, ...change })),
  ]
}
