// Compares the model with the server's contract. The contract is separate data, so that both cannot share a mistake.
import { expect, test } from 'vitest'
import contract from './contract.json' with { type: 'json' }
import { entityDefinitions } from './index.ts'
import { ObjectTypeByEntity } from './objectTypes.ts'
import { serverDefinitions } from './server/index.ts'
import { objectTypes } from './server/objectTypeNames.ts'

type Args = Record<string, string>
interface Root {
  args: Args | null
  answer: (string | null)[] | null
  paged?: true
}
const types = contract.types as Record<string, { fields?: Record<string, string[] | null>; union?: string[] }>
const inputs = contract.inputs as Record<string, { fields: Record<string, string | null> }>
const roots = contract.roots as unknown as Record<'query' | 'mutation', Record<string, Root>>

const all = { ...entityDefinitions, ...serverDefinitions } as Record<string, (typeof entityDefinitions)['customer']>
const typeOf = (entity: string) => all[entity]!.remote.fragmentName
const argsOf = (params: readonly { name: string; type: string }[] = []) =>
  Object.fromEntries(params.map(({ name, type }) => [name, type]))

test.each(Object.entries(all))('%s has the names of the contract', (_, { kind, remote, fieldDefinitions }) => {
  const { fragmentName, queryName, params, withPaginationWrapper, mutations } = remote
  const input = inputs[fragmentName]
  const type = types[fragmentName]
  if (kind) return expect(new Set(Object.keys(fieldDefinitions).map(typeOf))).toEqual(new Set(type?.union))
  const isRoot = ['Query', 'Mutation', 'TarnwellSubscription'].includes(fragmentName)
  for (const { alias, entity } of Object.values(fieldDefinitions)) {
    if (isRoot || alias === '__typename') continue
    expect(Object.keys((input ?? type)?.fields ?? {})).toContain(alias)
    if (!input)
      expect([alias, type?.fields?.[alias]?.toSorted()]).toEqual([
        alias,
        entity && [entity].flat().map(typeOf).toSorted(),
      ])
  }
  if (queryName) {
    const { args, paged = false } = roots.query[queryName]!
    expect([argsOf(params), withPaginationWrapper]).toEqual([args, paged])
  }
  const upsert = mutations?.upsert
  if (upsert && roots.mutation[upsert.mutationName])
    expect(argsOf(upsert.args)).toEqual(roots.mutation[upsert.mutationName]!.args)
})

test('the types of records have the names that the server uses in its messages', () => {
  expect(new Set(objectTypes)).toEqual(new Set(contract.enums.ObjectType))
  const names = contract.objectTypes as Record<string, string>
  for (const [entity, type] of Object.entries(ObjectTypeByEntity))
    expect([type, names[type!]]).toEqual([type, typeOf(entity)])
})
