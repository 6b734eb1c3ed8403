// @vitest-environment node
import { describe, expect, it, vi } from 'vitest'
import { type AnyRequest, buildListQuery, type DataFilter, translateFilters } from './request.ts'

/**
 * Runs every case as an untyped request, so it may hold names that the compiler would refuse. The
 * case is spread last and can replace the entity or the selection; 100 reappears as querySize in
 * the expected variables.
 */
const build = (request: Partial<AnyRequest>) =>
  buildListQuery({ untyped: true, entity: 'customer', data: {}, ...request }, 100)
const text = (request: Partial<AnyRequest>) => build(request).gen.queryString.replace(/\s+/g, ' ')

describe('a request is rendered as a query', () => {
  // The request asks for neither id nor businessPartnerType. buildFieldSpecs appends the identity
  // fields of each record to the requested ones, so they stand at the end of each block.
  it("with pages and the client's names as aliases", () => {
    expect(text({ data: { name: null, mainContact: { eMail: null }, contactList: [{ eMail: null }] } })).toBe(
      'query getKunden($categoryCodes: [Int], $querySize: Int, $queryPage: Int, $querySortOrder: SortOrderStyle, $querySortBy: String, $filter: String) ' +
        '{getKunden(categoryCodes: $categoryCodes, querySize: $querySize, queryPage: $queryPage, querySortOrder: $querySortOrder, querySortBy: $querySortBy, filter: $filter) ' +
        '{total size page data { name: name mainContact: hauptansprechpartner { eMail: eMail id: code businessPartnerType: sdObjType } ' +
        'contactList: ansprechpartner { eMail: eMail id: code businessPartnerType: sdObjType } id: code } }}',
    )
  })

  // The kind of a record enters the server path as a fragment segment but not the alias, so
  // customer and supplier render as two fragments inside one data block. Without pages, the fields
  // stand directly below the root field.
  it.each<[string, Partial<AnyRequest>, string]>([
    [
      'with a field that can hold several kinds of record',
      { entity: 'note', data: { businessPartner: { data: { customer: { name: null }, supplier: { name: null } } } } },
      'businessPartner: geschaeftspartner { data: data { ... on Kunde { name: name id: code } ... on Lieferant { name: name id: code } } id: code businessPartnerType: sdObjType }',
    ],
    [
      'with a list of several kinds',
      { entity: 'event', data: { createEvent: { user: { displayName: null } }, commentEvent: {} } },
      'data { ... on CreateEvent { user: ',
    ],
    [
      'with a list without pages',
      { entity: 'documentClass', data: { name: null } },
      '{getDocumentClasses(since: $since) {name: name id: id }}',
    ],
  ])('%s', (_, request, expected) => expect(text(request)).toContain(expected))

  // takeCategories lifts the category condition out of the filter: $in [3, 4] is passed on as it
  // is, while $eq 3 becomes the list [3]. If no other condition remains, the filter variable is
  // left out, as in the case with one category.
  it.each<[string, AnyRequest['entity'], DataFilter, object]>([
    [
      'a nested path',
      'customer',
      [{ 'mainContact.displayName': { $eq: 'x' } }],
      { filter: [{ 'hauptansprechpartner.anzeigename': { $eq: 'x' } }] },
    ],
    [
      'nested conditions',
      'customer',
      [{ $or: [{ city: { $eq: 'Ulm' } }, { $and: [{ id: { $gt: 5 } }] }] }],
      { filter: [{ $or: [{ ort: { $eq: 'Ulm' } }, { $and: [{ code: { $gt: 5 } }] }] }] },
    ],
    [
      'a path through a field of several kinds',
      'note',
      [{ 'businessPartner.data.name': { $eq: 'x' } }],
      { filter: [{ 'geschaeftspartner.name': { $eq: 'x' } }] },
    ],
    [
      'a field that only one of several kinds has',
      'note',
      [{ 'businessPartner.data.dunningBlock': { $eq: true } }],
      { filter: [{ 'geschaeftspartner.mahnsperre': { $eq: true } }] },
    ],
    [
      'categories, in a separate variable',
      'customer',
      [{ 'categoryAssignmentList.categoryId': { $in: [3, 4] } }, { id: { $eq: 1 } }],
      { categoryCodes: [3, 4], filter: [{ code: { $eq: 1 } }] },
    ],
    ['one category', 'project', [{ 'categoryAssignmentList.categoryId': { $eq: 3 } }], { categoryCodes: [3] }],
    ['a custom field', 'customer', [{ Feld7: { $eq: 1 } }], { filter: [{ Feld7: { $eq: 1 } }] }],
  ])('filters by %s', (_, entity, filter, expected) => {
    const { variables } = build({ entity, filter })
    // The filter travels as a JSON string; parsing it compares structure instead of text.
    expect({ ...variables, ...(variables.filter ? { filter: JSON.parse(String(variables.filter)) } : {}) }).toEqual({
      querySize: 100,
      ...expected,
    })
  })

  // Only sort[0] is read, so id leaves no trace. The caller's vars are spread last, which lets 5
  // replace the 100 that build passes.
  it("sorts by the first entry only, and the caller's variables override the generated ones", () => {
    const sort = [
      { field: 'mainContact.displayName', direction: 'DESCENDING' },
      { field: 'id', direction: 'ASCENDING' },
    ] as const
    expect(build({ sort, vars: { querySize: 5 } }).variables).toEqual({
      querySize: 5,
      querySortBy: 'hauptansprechpartner.anzeigename',
      querySortOrder: 'DESCENDING',
    })
  })
})

describe('unknown names', () => {
  // Each wrong name fails for its own reason: nme has no definition, constructor is inherited by
  // every object but is no own key, mainContact is a linked record without a selection, and city
  // is a plain field with one.
  const wrong: Partial<AnyRequest> = {
    data: { name: null, nme: null, constructor: null, mainContact: null, city: { id: null } },
    sort: [{ field: 'nme', direction: 'ASCENDING' }],
  }

  it('are skipped when they come from outside', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
    expect(text(wrong)).toContain('data { name: name id: code }')
    // sortPath returns undefined for nme, so neither querySortBy nor querySortOrder is set.
    expect(build(wrong).variables).toEqual({ querySize: 100 })
    expect(warn).toHaveBeenCalled()
  })

  // translateItem recurses into the members of $or, so the unknown name in the last case rejects
  // the whole filter although city beside it is known.
  it.each<DataFilter[number]>([
    { nme: { $eq: 1 } },
    { 'mainContact.nme': { $eq: 1 } },
    { constructor: { $eq: 1 } },
    { $or: [{ city: { $eq: 'Ulm' } }, { nme: { $eq: 1 } }] },
  ])('stop the request when it would return too many records without them: %j', (condition) => {
    expect(() => build({ filter: [{ city: { $eq: 'Ulm' } }, condition] })).toThrow(/No definition found for field/)
  })

  // Without untyped, problems go to reportProblem instead of console.warn. An unknown entity
  // leaves nothing to build from, so an invariant ends the call.
  it('are logged when they are in the code, and an unknown entity throws', () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {})
    // @ts-expect-error unknown field
    buildListQuery({ entity: 'customer', data: { nme: null } })
    expect(report).toHaveBeenCalledWith('querying undefined field nme on customer')
    expect(() => buildListQuery({ entity: 'kunde' as 'customer', data: {} })).toThrow(
      'Could not find definition for entity *kunde*',
    )
  })
})

it('keeps the conditions and the logic of filters', () => {
  const filter: DataFilter = [
    { city: { $eq: 'Köln' } },
    {},
    { $or: [] },
    { $or: [{ name: { $eq: '%a%' } }, { number: { $eq: '%a%' } }] },
  ]
  // Four items become two: {} has no entry and the empty $or has no members, so flatMap drops
  // both. The others keep their order.
  expect(translateFilters(filter, 'customer')).toEqual([
    { ort: { $eq: 'Köln' } },
    { $or: [{ name: { $eq: '%a%' } }, { nummer: { $eq: '%a%' } }] },
  ])
  expect(translateFilters(undefined, 'customer')).toBeUndefined()
  expect(() => translateFilters([{ $or: { name: {} } } as never], 'customer')).toThrow('must be an array')
  expect(() => translateFilters([{ name: {}, city: {} }] as DataFilter, 'customer')).toThrow('multiple keys')
})
