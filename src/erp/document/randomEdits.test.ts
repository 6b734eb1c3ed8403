// @vitest-environment node
import type { ApolloClient } from '@apollo/client'
import { ServerError } from '@apollo/client/errors'
import { type DocumentNode, print } from 'graphql'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Sandbox } from '../../../sandbox/sandbox.ts'
import { type Random, randomFrom } from '../../../sandbox/seed/random.ts'
import { md5 } from '../../../sandbox/sessions.ts'
import type { AnyRecord } from '../../data/request.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { createDraft, deleteDraft, readDocument, sendChange } from './documentOperations.ts'
import { Draft } from './draft.ts'
import type { Change, DraftRow } from './draftChanges.ts'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }))
afterEach(() => void vi.useRealTimers())

const sandbox = new Sandbox({ today: '2026-01-15', customers: 60 })
const { body } = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
const headers = { authorization: `bearer ${(body as { token: string }).token}`, 'x-tarnwell-mandant': '1' }

/** Returns why a request fails, if it does. It is asked before the server receives the request, and after it. */
type Fails = () => Error | undefined

function clientThat(fails: Fails) {
  const ask = async (query: DocumentNode, variables: unknown) => {
    const check = () => {
      const error = fails()
      if (error) throw error
    }
    check()
    const request = { method: 'POST', headers, body: JSON.stringify({ query: print(query), variables }) }
    const { data, errors } = await (await sandbox.fetch(new Request('http://x/graphql', request))).json()
    if (errors) throw new Error(errors[0].message)
    check()
    return { data }
  }
  return {
    mutate: ({ mutation, variables }: { mutation: DocumentNode; variables: unknown }) => ask(mutation, variables),
    query: ({ query, variables }: { query: DocumentNode; variables: unknown }) => ask(query, variables),
  } as unknown as ApolloClient
}

const away = new ServerError('Away', { response: new Response(null, { status: 503 }), bodyText: '' })
const troubles = {
  'a bad connection': (r: Random) => () => (r.chance(0.1) ? new TypeError('fetch failed') : undefined),
  // Often the server receives a last request, but cannot answer it.
  'outages of up to ten minutes': (r: Random) => {
    let end = 0
    return () => {
      if (Date.now() > end && r.chance(0.03)) end = Date.now() + r.int(1, 600) * 1000
      return Date.now() > end ? undefined : away
    }
  },
  restarts: (r: Random) => () => (r.chance(0.03) ? away : undefined),
} satisfies Record<string, (r: Random) => Fails>

/** Adds a row with its key as the text. */
function addTo(draft: Draft, row: string) {
  const values = { positionKind: 'STANDARD', articleId: 0, defaultText: row, longtext: row }
  draft.change({ kind: 'add', row, values })
}

/**
 * Creates a draft on the server. `forget` drops it, as a restart of the server does. `finish` stores it, as a slow server
 * does after the client has given up.
 */
async function open(client: ApolloClient, kind: DocumentKind) {
  const origin = { for: kind === 'inboundDeliveryNote' ? 'supplier' : 'customer', forId: 1 } as const
  const known = new Set(
    sandbox
      .store(1)
      .all(kind)
      .map(({ code }) => code),
  )
  let serverDraft = await createDraft(client, kind, origin)
  const draft = new Draft(serverDraft.data, {
    send: (change, rows) => sendChange(client, kind, serverDraft.id)(change, rows),
    read: () => readDocument(client, kind, serverDraft.id),
    renew: async (unanswered) => {
      // Only this test stores documents, so a new one is the one that was not answered.
      const [stored] = sandbox
        .store(1)
        .all(kind)
        .filter(({ code }) => !known.has(code))
      const isStored = stored && (unanswered || draft.stored.id)
      serverDraft = await createDraft(client, kind, isStored ? { documentId: Number(stored.code) } : origin)
      return serverDraft.data
    },
  })
  return {
    draft,
    forget: () =>
      deleteDraft(
        clientThat(() => undefined),
        serverDraft.id,
      ),
    finish: () =>
      sendChange(
        clientThat(() => undefined),
        kind,
        serverDraft.id,
      )({ kind: 'save', with: {} } as Change, []),
  }
}

const texts = (rows: readonly DraftRow[]) => rows.map(({ longtext }) => longtext)

test.each([
  ...[1, 2, 3, 4, 5].map((seed) => ['a bad connection', seed] as const),
  ...[1, 2, 4].map((seed) => ['outages of up to ten minutes', seed] as const),
  ...[1, 2, 3].map((seed) => ['restarts', seed] as const),
])('screen and server agree after random changes with %s, round %i', async (trouble, seed) => {
  const r = randomFrom(seed)
  const fails = troubles[trouble](r)
  let isUnsteady = false
  const client = clientThat(() => (isUnsteady ? fails() : undefined))
  const { draft, forget } = await open(client, 'offer')
  for (const articleId of [1, 2, 3, 4, 5])
    draft.change({ kind: 'add', row: `${articleId}`, values: { positionKind: 'STANDARD', articleId } })
  const bom = { positionKind: 'STUECKLISTE', articleId: 46, bomStyle: 'BOM_STYLE_6' }
  for (const row of ['bom 1', 'bom 2']) draft.change({ kind: 'add', row, values: bom, before: '3' })
  await vi.runAllTimersAsync()
  isUnsteady = true
  /** The last typed amount of each row. */
  const typed = new Map<string, number>()

  for (let step = 0; step < 120; step++) {
    // Parts move with their bill of materials.
    const rows = draft.rows.filter(({ posId }) => !posId)
    const { key, positionKind } = r.pick(rows)
    const before = r.chance(0.2) ? undefined : r.pick(rows).key
    const action = r.int(1, 10)
    if (action < 5 && (positionKind === 'STANDARD' || positionKind === 'STUECKLISTE')) {
      const amount = r.int(1, 999)
      draft.change({ kind: 'edit', row: key, values: { amount } })
      typed.set(key, amount)
      if (r.chance(0.7)) draft.leaveRow()
    } else if (action < 7) {
      const row = `new ${step}`
      const values = { positionKind: 'STANDARD', articleId: 0, defaultText: row, longtext: row }
      draft.change({ kind: 'add', row, before, values })
    } else if (action < 9 && before !== key) draft.change({ kind: 'move', row: key, before })
    else if (action === 10 && rows.length > 6) {
      draft.change({ kind: 'remove', rows: [key] })
      typed.delete(key)
    }
    // The user learns that the save has failed, and goes on.
    if (r.chance(0.05)) void draft.save().catch(() => {})
    if (trouble === 'restarts' && r.chance(0.03)) await forget()
    if (r.chance(0.4)) await vi.advanceTimersByTimeAsync(r.int(0, 300))
  }
  const keys = () => draft.rows.flatMap(({ key, posId }) => (posId ? [] : key))
  const shown = keys()
  draft.leaveRow()
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(keys()).toEqual(shown)
  expect(draft.rows.filter(({ key, amount }) => typed.has(key) && typed.get(key) !== amount)).toEqual([])

  isUnsteady = false
  const [saved] = await Promise.all([draft.save(), vi.runAllTimersAsync()])
  const stored = sandbox.store(1).get('offer', saved.id)!
  expect(draft.rows.map((row) => [row.id, row.longtext, row.amount, row.totalPriceNet])).toEqual(
    (stored.positionen as AnyRecord[]).map((row) => [
      row.code,
      row.langtext,
      row.anzahl ?? null,
      row.gesamtpreis ?? null,
    ]),
  )
  expect(draft.head.value).toBe(stored.wert)
})

test.each<[string, DocumentKind, string[]]>([
  ['adds', 'offer', ['first', 'lost', 'next']],
  ['adds', 'deliveryNote', ['first', 'lost', 'next']],
  // Its positions have no `localId`.
  ['adds', 'inboundDeliveryNote', ['first', 'lost', 'next']],
  ['removes', 'offer', ['lost']],
  ['removes the new', 'offer', ['first']],
])('%s a row (%s) although the answer to a new row was lost in a long outage', async (_, kind, expected) => {
  let steps = Number.POSITIVE_INFINITY
  const client = clientThat(() => (steps-- <= 0 ? away : undefined))
  const { draft } = await open(client, kind)
  const add = (row: string) => addTo(draft, row)
  add('first')
  await vi.runAllTimersAsync()
  // The server receives the new row, but cannot answer.
  steps = 1
  add('lost')
  await vi.advanceTimersByTimeAsync(130_000)
  expect([...draft.refusals.keys()]).toEqual(['lost'])

  if (expected.includes('next')) add('next')
  else draft.change({ kind: 'remove', rows: expected.includes('lost') ? ['first'] : ['lost'] })
  await vi.advanceTimersByTimeAsync(3000)
  steps = Number.POSITIVE_INFINITY
  await vi.runAllTimersAsync()
  expect([texts(draft.rows), draft.rows.map(({ key }) => key), draft.refusals.size]).toEqual([expected, expected, 0])
  const [saved] = await Promise.all([draft.save(), vi.runAllTimersAsync()])
  expect(saved.positionList.map(({ longtext }: AnyRecord) => longtext)).toEqual(expected)
})

test('takes apart a bill of materials although the answer to it was lost', async () => {
  let steps = Number.POSITIVE_INFINITY
  const client = clientThat(() => (steps-- === 0 ? away : undefined))
  const { draft } = await open(client, 'offer')
  steps = 1
  const values = { positionKind: 'STUECKLISTE', articleId: 46, bomStyle: 'BOM_STYLE_2' }
  draft.change({ kind: 'add', row: 'set', values })
  draft.change({ kind: 'edit', row: 'set', values: { amount: 5 } })
  draft.leaveRow()
  await vi.runAllTimersAsync()
  expect([draft.refusals.size, draft.rows.map(({ amount }) => amount)]).toEqual([0, [5, 10, 15]])
})

test('continues with a save whose answer was lost, also after the server has lost the draft', async () => {
  let steps = Number.POSITIVE_INFINITY
  const client = clientThat(() => (steps-- === 0 ? away : undefined))
  const { draft, forget } = await open(client, 'offer')
  const add = async (row: string) => {
    addTo(draft, row)
    await vi.runAllTimersAsync()
  }
  const offers = () => sandbox.store(1).all('offer').length
  const before = offers()
  const files = { attachements: { add: [{ tempFileId: 'plan', name: 'Plan.pdf' }] } }
  const onStored = vi.fn()
  const save = async () => {
    const unsent = onStored.mock.calls.length ? {} : files
    const [saved] = await Promise.all([draft.save(unsent, onStored).catch(() => undefined), vi.runAllTimersAsync()])
    return saved
  }
  await add('first')
  steps = 1
  expect([await save(), draft.isDirty, offers()]).toEqual([undefined, true, before + 1])
  await add('second')
  expect([onStored.mock.calls.length, draft.isDirty]).toEqual([1, true])
  // The server does not receive this save.
  steps = 0
  expect(await save()).toBeUndefined()
  await forget()
  const saved = await save()
  expect([saved?.positionList, saved?.erpAttachmentList, offers()]).toEqual([
    [expect.objectContaining({ longtext: 'first' }), expect.objectContaining({ longtext: 'second' })],
    [expect.anything()],
    before + 1,
  ])
})

test("does not mistake a colleague's save for its own after the server has lost the draft and a save", async () => {
  let steps = Number.POSITIVE_INFINITY
  const client = clientThat(() => (steps-- === 0 ? away : undefined))
  const { draft, forget } = await open(client, 'offer')
  const add = async (row: string) => {
    addTo(draft, row)
    await vi.runAllTimersAsync()
  }
  const save = () => Promise.all([draft.save().catch(() => undefined), vi.runAllTimersAsync()])
  await add('first')
  await save()
  await add('second')
  const { id, updateTime } = draft.stored
  const positions = () => sandbox.store(1).get('offer', id)!.positionen as AnyRecord[]
  const stored = () => positions().map(({ langtext }) => langtext)

  // The server does not receive this save.
  steps = 0
  await save()
  await forget()
  sandbox.controls.put('offer', { code: id, positionen: positions().map((row) => ({ ...row, langtext: 'corrected' })) })
  await draft.settle()
  expect([draft.isDirty, texts(draft.rows)]).toEqual([true, ['corrected', 'second']])
  expect(draft.stored.updateTime, 'so that the form can tell that it is outdated').toBe(updateTime)
  // It receives the second row again, but not the next save.
  steps = 2
  await save()
  expect([draft.isDirty, stored()]).toEqual([true, ['corrected']])
  await save()
  expect([draft.isDirty, stored()]).toEqual([false, ['corrected', 'second']])
})

test('does not mistake an earlier save that the server has finished late for the last one', async () => {
  let steps = Number.POSITIVE_INFINITY
  const { draft, finish } = await open(
    clientThat(() => (steps-- === 0 ? away : undefined)),
    'offer',
  )
  const loseSave = async () => {
    steps = 0
    await Promise.all([draft.save().catch(() => undefined), vi.runAllTimersAsync()])
    await draft.settle()
  }
  addTo(draft, 'first')
  await vi.runAllTimersAsync()
  await loseSave()
  await finish()
  addTo(draft, 'second')
  await vi.runAllTimersAsync()
  await loseSave()
  expect(draft.isDirty).toBe(true)
})
