// @vitest-environment node
import { parse, validate } from 'graphql'
import { expect, test } from 'vitest'
import contract from '../src/model/contract.json' with { type: 'json' }
import { model } from './model.ts'
import { Sandbox } from './sandbox.ts'
import { md5 } from './sessions.ts'

const sandbox = new Sandbox({ customers: 60 })

const onMember = (member: string, inner: string) => `... on ${model[member]!.remote.fragmentName} ${inner}`

const followed = new Set<string>()

/**
 * Selects all plain fields of an entity and of its nested records. Below the first level, each kind is selected only
 * once.
 */
const select = (key: string, depth: number): string => {
  const { kind, fieldDefinitions } = model[key]!
  if (kind)
    return `{ ${Object.keys(fieldDefinitions)
      .map((member) => onMember(member, select(member, 0)))
      .join(' ')} }`
  const fields = Object.entries(fieldDefinitions).map(([name, { alias, entity }]) => {
    if (!entity) return `${name}: ${alias}`
    if (!depth) return ''
    const members = [entity].flat()
    const inner = Array.isArray(entity)
      ? `{ ${members.map((m) => onMember(m, '{ __typename }')).join(' ')} }`
      : select(entity, followed.has(entity) ? 0 : depth - 1)
    if (depth > 1) members.forEach((member) => followed.add(member))
    return `${name}: ${alias} ${inner}`
  })
  return `{ ${fields.join(' ')} }`
}

test('every query and upsert of the model matches the schema, and queries without arguments return no error', async () => {
  const { body } = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
  const headers = { authorization: `bearer ${(body as { token: string }).token}` }
  /** Returns the errors of a query. */
  const ask = async (query: string): Promise<{ message: string; extensions?: { code?: unknown } }[]> => {
    const body = JSON.stringify({ query, variables: { querySize: 5 } })
    const response = await sandbox.fetch(new Request('http://x/graphql', { method: 'POST', headers, body }))
    return (await response.json()).errors ?? []
  }
  const failed: string[] = []
  for (const [key, { kind, remote }] of Object.entries(model)) {
    const upsert = kind ? undefined : remote.mutations?.upsert
    const inner = select(key, 2)
    const operations = [
      remote.queryName &&
        ([
          'query',
          remote.queryName,
          remote.params ?? [],
          remote.withPaginationWrapper ? `{ total data ${inner} }` : inner,
        ] as const),
      upsert && (['mutation', upsert.mutationName, upsert.args, select(key, 1)] as const),
    ]
    for (const operation of operations) {
      if (!operation) continue
      const [type, field, params, selection] = operation
      const list = (write: (param: { name: string; type: string }) => string) =>
        params.length ? `(${params.map(write).join(', ')})` : ''
      const query = `${type} q${list((p) => `$${p.name}: ${p.type}`)} { ${field}${list((p) => `${p.name}: $${p.name}`)} ${selection} }`
      const canBeAsked = type === 'query' && !params.some((param) => param.type.endsWith('!'))
      const [error] = canBeAsked ? await ask(query) : validate(sandbox.schema, parse(query))
      if (error && error.extensions?.code !== 'SANDBOX_NOT_BUILT') failed.push(`${key}: ${error.message}`)
    }
  }
  expect(failed).toEqual([])
}, 60_000)

test('root fields have the arguments of the contract', () => {
  const typesOf = (args: readonly { name: string; type: unknown }[]) =>
    Object.fromEntries(args.map(({ name, type }) => [name, String(type)]))
  const { query, mutation, subscription } = contract.roots
  const known: Record<string, { args: object | null }> = { ...query, ...mutation, ...subscription }
  const roots = [
    sandbox.schema.getQueryType()!,
    sandbox.schema.getMutationType()!,
    sandbox.schema.getSubscriptionType()!,
  ]
  const fields = roots.flatMap((root) => Object.values(root.getFields()))
  for (const { name, args } of fields) {
    const expected = known[name]?.args
    if (expected) expect([name, typesOf(args)]).toEqual([name, expected])
  }
})
