// @vitest-environment node
import { describe, expect, it } from 'vitest'
import { type EntityDefinition, entityDefinitions } from './index.ts'
import { EntityByObjectType, ObjectTypeByEntity } from './objectTypes.ts'
import { buildQuery, renderFields } from './operation.ts'
import { serverDefinitions } from './server/index.ts'
import { objectTypes } from './server/objectTypeNames.ts'

const all: Record<string, EntityDefinition> = { ...entityDefinitions, ...serverDefinitions }

describe('the entity model', () => {
  const fieldsOf = (key: string) => Object.entries(all[key]!.fieldDefinitions)
  const twice = (names: string[]) => names.filter((name, index) => names.indexOf(name) !== index)

  it('leads from every field to a definition and names nothing twice', () => {
    const names = [entityDefinitions, serverDefinitions].flatMap((definitions) => Object.keys(definitions))
    expect(twice(names)).toEqual([])
    for (const key of Object.keys(all)) {
      for (const [, { entity }] of fieldsOf(key))
        for (const target of [entity ?? []].flat()) expect(all).toHaveProperty(target)
      expect(twice(fieldsOf(key).map(([name]) => name.toLowerCase())), key).toEqual([])
      expect(twice(fieldsOf(key).map(([, { alias }]) => alias.toLowerCase())), key).toEqual([])
    }
  })

  it('knows an object type only for entities that have one', () => {
    expect(objectTypes).toEqual(expect.arrayContaining(Object.keys(EntityByObjectType)))
    expect(ObjectTypeByEntity).toMatchObject({ salesOpportunities: 'VERKAUFSCHANCE', fileLink: 'FILE_LINK' })
    for (const entity of ['mailboxContent', 'contact']) expect(ObjectTypeByEntity).not.toHaveProperty(entity)
  })

  it('asks only for root fields that the server has', () => {
    const aliases = (key: string) => fieldsOf(key).map(([, { alias }]) => alias)
    const queries = Object.values(all).flatMap(({ remote }) => remote.queryName || [])
    // Three unions use their query as the mutation.
    const upserts = Object.values(all).flatMap(
      ({ kind, remote }) => (!kind && remote.mutations?.upsert.mutationName) || [],
    )
    expect(aliases('query')).toEqual(expect.arrayContaining(queries))
    expect(aliases('mutation')).toEqual(expect.arrayContaining(upserts))
  })

  it('contains no server-only definitions and no passwords', () => {
    const names = Object.values(entityDefinitions).map(({ remote }) => remote.fragmentName)
    expect(names.filter((name) => /^Input[A-Z]/.test(name))).toEqual([])
    const fields = Object.values(entityDefinitions).flatMap(({ fieldDefinitions }) => Object.keys(fieldDefinitions))
    expect(fields.filter((name) => /pass(word)?$/i.test(name))).toEqual([])
  })
})

describe('operation text', () => {
  const selection = (...fields: { name: string; alias?: string }[]) =>
    renderFields(fields).str.replace(/\s+/g, ' ').trim()

  it.each([
    [
      'paths with a common start are merged',
      [
        { name: 'kunde.name', alias: 'customer.name' },
        { name: 'kunde.ort', alias: 'customer.city' },
      ],
      'customer: kunde { name: name city: ort }',
    ],
    [
      'a fragment uses no segment of the alias',
      [{ name: 'items.fragment:Kunde.name', alias: 'list.title' }],
      'list: items { ... on Kunde { title: name } }',
    ],
    ['a short alias applies to the end of the path', [{ name: 'a.b.c', alias: 'z' }], 'a { b { z: c } }'],
    ['the last request names a shared record', [{ name: 'a.b2', alias: 'x.y' }, { name: 'a.b' }], 'a { y: b2 b }'],
  ])('%s', (_, fields, text) => expect(selection(...fields)).toBe(text))

  it('refuses an alias that is longer than its path', () => {
    expect(() => renderFields([{ name: 'kunde', alias: 'customer.name' }])).toThrow()
  })

  it('declares the variables of the root field and passes them to its arguments', () => {
    const { queryString } = buildQuery({
      operationName: 'List',
      rootField: { name: 'getKunden', params: [{ name: 'filter', type: 'String', alias: 'mine' }] },
      fields: [{ name: 'code', alias: 'id' }],
    })
    expect(queryString.replace(/\s+/g, ' ')).toBe('query List($mine: String) {getKunden(filter: $mine) {id: code }}')
  })

  it('returns the same document for equal queries, because the Apollo client caches by document', () => {
    const request = { operationName: 'List', rootField: { name: 'a' }, fields: [{ name: 'b' }] }
    expect(buildQuery({ ...request }).query).toBe(buildQuery(request).query)
  })

  it('gives every unnamed operation a unique name', () => {
    const names = [1, 2].map(() => buildQuery({ rootField: { name: 'a' }, fields: [{ name: 'b' }] }).queryString)
    expect(names[0]).toMatch(/^query Query\w{32} \{/)
    expect(names[0]).not.toBe(names[1])
  })
})
