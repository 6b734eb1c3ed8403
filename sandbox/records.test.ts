// @vitest-environment node
import { expect, test } from 'vitest'
import { ratesOf, sumOf } from './erp.ts'
import { definitionOf } from './model.ts'
import { valuesAt } from './query.ts'
import { Sandbox } from './sandbox.ts'
import type { Row } from './store.ts'

const store = new Sandbox({ today: '2026-03-18' }).store(1)

/** What the lists show and filter by, in the client's words. */
const columns = `
  appointment: appointmentAttendeeList{user{displayName id} ressource{displayName id}} startDate endDate
    user{displayName id departmentName} userId appointmentState{name} businessPartner{data{name id number
    group{name} country postalCode}} businessPartnerId contact{displayName id} contactId title topicMarkList{name}
    note project{parentProject{name number} name number} amountProjectPlaning
  article: name articleKind unit{name} longtext number entryPrice manufacturerNumber defaultSupplier{name id}
    standardSupplierId discountable
  calculation: date number user{displayName id} userId user2{displayName id} user2Id
    businessPartnerContactCombined{businessPartner{data{name id number country}}} businessPartnerId
    additionalAddress1{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress2{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress3{businessPartner{data{name id country}} contact{displayName id}} note editStatusShopAllowed
    shopApproved grossValue course currency{name} paymentKind{note} dispositionStart outgoingDeliveryDate status1
  callMemo: date user{displayName id departmentName} userId contact{displayName id phoneNumber} contactId
    businessPartner{data{name id number}} businessPartnerId topicMarkList{name} title note project{name id number}
    projectId projectProcess{process}
  checkList: date user{displayName id departmentName} userId businessPartner{data{name id number}} businessPartnerId
    contact{displayName id} contactId title project{name id number} projectId
  contract: contractDate contractNumber user{displayName id} userId user2{displayName id} user2Id
    businessPartnerContactCombined{businessPartner{data{name id number country firmSign}} contact{displayName id}}
    businessPartnerId contactId additionalAddress1{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress2{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress3{businessPartner{data{name id country}} contact{displayName id}} note value project{name id
    parentProject{name number} number} projectId editStatusShopAllowed shopApproved grossValue course currency{name}
    paymentKind{longtext} dispositionStart contractStartDate outgoingDeliveryDate status1 status2 status3 status4
    status5 isClosed frozen
  customer: group{name} groupId mainContact{displayName} name country number city postalCode street phoneNumber
    priceGroup{name} priceGroupId invoiceForm tax firmSign firstContactDate firstContactPerson
    categoryAssignmentList{categoryName categoryId} isPrivateCustomer locked extinct
  deliveryNote: date number user{displayName id} userId user2{displayName id} user2Id project{name id}
    contractStartDate
  demand: date number user{displayName} user2{displayName id} supervisor{displayName id}
    businessPartnerContactCombined{businessPartner{data{country}}} additionalAddress1{contact{displayName id}
    businessPartner{data{country}}} note value project{name id parentProject{name number} number} projectId
    editStatusShopAllowed shopApproved gross course currency{name} paymentKind{longtext} outgoingDeliveryDate
    serviceStartDate serviceEndDate contractStartDate status1 status2 status3 status4 status5 isClosed frozen
  document: fileInfos{fileEntityFilename} date user{displayName id departmentName} userId businessPartner{data{name
    id group{name} number country}} businessPartnerId contact{displayName id} contactId note topicMarkList{name}
  eMail: saveSendMailJob attachmentList{id} kind date user{displayName id departmentName} userId contact{displayName
    id} contactId businessPartner{data{name id number group{name}}} businessPartnerId topicMarkList{name}
    project{name id number parentProject{name number}} projectId subject bodyHtml from
  eMailSignature: name
  eMailTemplate: name eMailTemplateKind
  inboundDeliveryNote: date number user{displayName id} userId user2{displayName id}
    businessPartnerContactCombined{businessPartner{data{name id number country firmSign}} contact{displayName id}}
    businessPartnerId contactId note project{name id parentProject{name number} number} projectId course
    outgoingDeliveryDate status1 status2 status3 status4 status5
  invoice: date number businessPartnerContactCombined{businessPartner{data{firmSign}}}
    additionalAddress1{contact{displayName id} businessPartner{data{country}}}
    additionalAddress2{businessPartner{data{name id country}} contact{displayName id}} note value project{name id
    parentProject{name number} number} projectId course currency{name} paymentKind{note} bookingDate ra paid
  letter: fileInfos{fileEntityFilename} date creator{displayName id departmentName} creatorUserId user{displayName
    id} userId note businessPartner{data{number}} project{parentProject{name id number} name id}
  note: date user{displayName id departmentName} userId contact{displayName id} contactId businessPartner{data{name
    id number}} businessPartnerId topicMarkList{name} title note
  offer: date businessPartnerContactCombined{businessPartner{data{country}}}
    additionalAddress1{businessPartner{data{name id country}} contact{displayName id}} additionalAddress1CompanyId
    additionalAddress1ContactId additionalAddress2{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress2CompanyId additionalAddress2ContactId additionalAddress3{businessPartner{data{name id}}
    contact{displayName id}} additionalAddress3CompanyId additionalAddress3ContactId value project{name id
    parentProject{name}} projectId shopApproved paymentKind{longtext} dispositionStart contractStartDate
    outgoingDeliveryDate validUntilDate costCenter{name id}
  order: isConfirmed date number user{displayName id} businessPartnerContactCombined{businessPartner{data{number}}}
    additionalAddress1{businessPartner{data{name id country}} contact{displayName id}}
    additionalAddress3{businessPartner{data{name id country}} contact{displayName id}} note value project{name id
    parentProject{name number} number} projectId editStatusShopAllowed shopApproved grossValue course currency{name}
    paymentKind{longtext} dispositionStart dispositionEnd lieferterminTatsaechlich serviceStartDate serviceEndDate
    outgoingDeliveryDate status1 status2 status3 status4 status5 isClosed frozen
  productionContract: number productionDate finishedDate targetAmount note actualAmount businessPartner{data{name
    number}} editor{displayName id} contact{displayName} project{name id number parentProject{name number}}
  project: budget customer{name id} supplier{name id} note number name projectKind{name id} parentProject{name id}
    costCenter{name id} group{name} groupId documentDirectory projectStatus{name id closedStatus} startDateOuter
    endDateOuter startDateInner endDateInner customerContact{displayName id} categoryAssignmentList{categoryName
    categoryId} internalProjectManager{displayName id} internalProjectManagerId
  ra: invoice{paid} rechnungNummer date customer{name number} faelligDatum bezehaltBetrag note payments{id}
  reViewModel: paymentStatus accountingStatus invoiceNumber invoiceDate supplier{name number} dueDate netValue
    amountGross id note valueNotPayed exchangeRate discountPerCent dateOfReceipt permitByUser{displayName}
    originalCurrencyValue reference discountDate deductionDiscount dueClassified dueDays permitNote permitStatus
    invoiceKind bookingDate user{displayName id} userCode inAccounting originalInvoiceNumber valueVat currency{name}
    paymentKind{note}
  salesOpportunities: dateCreated tendency probabilityPercent businessPartner{data{name id number}} name status
    value orderValue dateNextReview decisionDate group{name} groupId user{shortName id} userId user2{shortName id}
    user2Id project{name id} projectId
  supplier: group{name} groupId mainContact{displayName} mainContactId name country number city postalCode street
    phoneNumber priceGroup{name} priceGroupId invoiceForm tax firmSign firstContactDate firstContactPerson
    categoryAssignmentList{categoryName categoryId} locked extinct isPrivateCustomer
  task: priority status creator{displayName id} creatorUserId user{displayName id departmentName phoneNumber} userId
    date endDate businessPartner{data{name id group{name} groupId country postalCode}} businessPartnerId
    contact{displayName id} title note reminderDate timeRequired
  textBuildingBlock: name
  ticket: status1 status2 priority number creationDate followUpDate editor1{displayName id} editor1Id title
    editor2{displayName id} editor2Id problemDescription project{name id number parentProject{name number}}
    projectId businessPartner{data{name id number}} businessPartnerId contact{displayName id} contactId
    ticketKind{name id} ticketKindId ticketCategory1{name id} category1Id ticketCategory2{name lookUpId} category2Id
    timeUsage timeRequired completionDate sprint{name id}
  travelExpenses: note businessPartner{data{name id}} contact{displayName id} date project{name id} user{displayName
    id} payoutAmount
  travelReceipts: file{id} travelExpenses{closedByuserid businessPartner{data{name id}} travelStart travelEnd
    user{displayName id}} date receiptKind{name id} receiptKindTravelCost{name id} paymentMethod{name id}
    description project{name id number} expenditure
  visitationReport: startTime user{displayName id} userId businessPartner{data{name id number}} businessPartnerId
    contact{displayName id} contactId topic project{name id number} projectId
  wordDocumentTemplate: templateFilename title body templateGroup{name} groupId
`

/** "a{b c{d}} e" → a.b, a.c.d, e */
function pathsOf(text: string): string[] {
  const above: string[] = []
  const paths: string[] = []
  for (const [, name, mark] of text.matchAll(/(\w*)([{}]?)\s*/g)) {
    if (name && mark !== '{') paths.push([...above, name].join('.'))
    if (mark === '{') above.push(name!)
    if (mark === '}') above.pop()
  }
  return paths
}

/** The same path in the server's words; a polymorphic field has no word of its own. */
function serverPath(entity: string, [name = '', ...rest]: string[]): string[] {
  const field = definitionOf(entity).fieldDefinitions[name]
  if (!field) throw new Error(`${entity} has no field "${name}".`)
  const next = [field.entity ?? []].flat()[0]
  const below = next && rest.length ? serverPath(next, rest) : []
  return Array.isArray(field.entity) ? below : [field.alias, ...below]
}

test.each(columns.trim().split(/\n {2}(?=\w)/))('the list has something to show in every column: %s', (line) => {
  const [entity = '', text = ''] = line.split(': ')
  const rows = store.all(entity)
  const empty = pathsOf(text).filter((path) => {
    const values = valuesAt(entity, serverPath(entity, path.split('.')).join('.'), store)
    return !rows.some((row) => values(row).some((value) => value != null && value !== ''))
  })
  expect(empty).toEqual([])
})

const cents = (amount: unknown) => Math.round(Number(amount) * 100)
const total = (rows: Row[], field: string) => rows.reduce((sum, row) => sum + cents(row[field] ?? 0), 0)

test('documents, ledgers and payments add up to the cent', () => {
  for (const kind of ['calculation', 'offer', 'contract', 'deliveryNote', 'invoice', 'demand', 'order']) {
    const wrong = store.all(kind).filter((document) => {
      const positions = (document.positionen as Row[]).filter(({ posCode }) => !posCode)
      return total(positions, 'gesamtpreis') !== cents(document.wert)
    })
    expect(wrong.map(({ code }) => code)).toEqual([])
  }
  for (const entry of store.all('ra')) {
    expect(total(entry.splittings as Row[], 'betrag')).toBe(cents(entry.betrag))
    expect(total(entry.payments as Row[], 'summe') + cents(entry.remainingAmount)).toBe(cents(entry.betrag))
  }
  for (const invoice of store.all('inboundInvoice')) {
    const listed = store.get('reViewModel', invoice.code)!
    expect(cents(listed.netValue) + cents(listed.valueVat)).toBe(cents(listed.amountGross))
    expect(total(invoice.payments as Row[], 'amount') + cents(listed.valueNotPayed)).toBe(cents(listed.amountGross))
  }
})

test('tax is worked out for each rate, and parts of a cent are not lost', () => {
  const position = (anzahl: number, einzelpreis: number, mwst: number, more = {}) => ({
    anzahl,
    einzelpreis,
    mwst,
    ...more,
  })
  expect(
    ratesOf([
      position(1000, 0.0375, 19),
      position(3, 1.005, 7, { rabatt: 10 }),
      position(1, 99, 19, { posCode: 1 }),
      position(1, 99, 19, { positionsArt: 'ZWISCHENSUMME' }),
    ]),
  ).toEqual([
    { rate: 19, net: 37.5, tax: 7.13, gross: 44.63 },
    { rate: 7, net: 2.71, tax: 0.19, gross: 2.9 },
  ])
  expect(sumOf([0.1, 0.2])).toBe(0.3)
})

test('a record, its company, its person and its project belong together; numbers alone tell no companies apart', () => {
  for (const [entity, type, company, person] of [
    ['note', 'sDObjType', 'sDObjMemberCode', 'ansprpCode'],
    ['ticket', 'sDObjType', 'sDObjMemberCode', 'ansprechpartnerCode'],
    ['offer', 'hauptadresseCompanyType', 'hauptadresseCompanyCode', 'hauptadresseApCode'],
  ] as const)
    for (const row of store.all(entity)) {
      const contact = store.get('contact', row[person])
      if (contact) expect([contact.sdObjType, contact.geschaeftspartnerCode]).toEqual([row[type], row[company]])
      const project = store.get('project', row.projektCode)
      if (project) expect(['KUNDE', project.kundenCode]).toEqual([row[type], row[company]])
    }

  const [customer, supplier] = [store.get('customer', 18)!, store.get('supplier', 18)!]
  expect([customer.nummer, supplier.nummer]).toEqual([10018, 10018])
  const ofBoth = store.pointing('note', 'sDObjMemberCode', 18)
  expect(new Set(ofBoth.map(({ sDObjType }) => sDObjType))).toEqual(new Set(['KUNDE', 'LIEFERANT']))
})
