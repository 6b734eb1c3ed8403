import { print } from 'graphql'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox.ts'
import { md5 } from '../../sandbox/sessions.ts'
import { buildListQuery } from '../data/request.ts'
import { type RecordPickerName, recordPickers } from './RecordPicker.tsx'

const sandbox = new Sandbox({ today: '2026-01-15' })
let server: Awaited<ReturnType<Sandbox['listen']>>
beforeAll(async () => {
  server = await sandbox.listen()
})
afterAll(() => server.close())

test.each(Object.keys(recordPickers) as RecordPickerName[])('the picker of %s finds a record by name', async (of) => {
  const { entity, filterBy, data, prefilter = [], whole, isUnsearchable } = recordPickers[of]
  const name = [filterBy].flat()[0]!
  // Look-ups need a type, which callers set.
  const vars = of === 'lookUp' ? { type: 'PROJEKT_STATI' } : undefined
  const login = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
  const ask = async (filter: typeof prefilter) => {
    const request = { untyped: true, entity, data: { id: null, [name]: null, ...data }, filter, vars } as const
    const { query, variables, queryName, paged } = buildListQuery(request, 10)
    const response = await fetch(`${server.origin}/graphql`, {
      method: 'POST',
      headers: { authorization: `bearer ${(login.body as { token: string }).token}`, 'x-tarnwell-mandant': '1' },
      body: JSON.stringify({ query: print(query), variables }),
    })
    const answer = await response.json()
    expect(answer.errors).toBeUndefined()
    return paged ? answer.data[queryName].data : answer.data[queryName]
  }
  const records = await ask(prefilter)
  const text = records.find((record: Record<string, string>) => record[name])?.[name]
  expect(text).toBeTruthy()
  if (whole || isUnsearchable) return
  const found = await ask([...prefilter, { [name]: { $eq: `%${text}%` } }])
  const names = found.map((record: Record<string, string>) => record[name])
  expect(names).toContain(text)
  expect(names.filter((name: string) => !name.includes(text))).toEqual([])
})
