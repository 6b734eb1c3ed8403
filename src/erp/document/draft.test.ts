// @vitest-environment node
import { ServerError } from '@apollo/client/errors'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import { Unreadable } from '../grid/unreadable.ts'
import { Draft, type Send } from './draft.ts'
import { type Change, type DraftRow, NotSent, serverIndex } from './draftChanges.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Opens a draft with rows 1 to 3 on a server that answers after 100 ms, or throws what `fail` returns. */
function open(fail: (change: Change | { kind: 'read' }) => unknown = () => undefined) {
  const sent: Change[] = []
  let document = { note: 'A', positionList: [1, 2, 3].map((id) => ({ id, amount: id, sum: id * 10 }) as AnyRecord) }
  const send: Send = async (change, rows) => {
    sent.push({ ...change })
    await new Promise((resolve) => setTimeout(resolve, 100))
    const error = fail(change)
    if (error) throw error
    const idOf = (key: string) => rows.find((row) => row.key === key)?.id
    const { positionList } = document
    if (change.kind === 'head') document = { ...document, ...change.values }
    if (change.kind === 'add') {
      const at = rows.findIndex(({ key }) => key === change.before)
      const added = { id: positionList.length + 1, amount: 1, sum: 10 }
      document = { ...document, positionList: positionList.toSpliced(at < 0 ? positionList.length : at, 0, added) }
    }
    if (change.kind === 'edit')
      document = {
        ...document,
        positionList: positionList.map((row) =>
          row.id === idOf(change.row) ? { ...row, ...change.values, sum: change.values.amount * 10 } : row,
        ),
      }
    // A save can replace the ids.
    if (change.kind === 'save')
      document = { ...document, positionList: positionList.map((row) => ({ ...row, id: row.id + 100 })) }
    if (change.kind === 'rebuild') document = { ...document, positionList: [{ id: 9, amount: 8, sum: 80 }] }
    if (change.kind === 'remove')
      document = { ...document, positionList: positionList.filter(({ id }) => !change.rows.map(idOf).includes(id)) }
    return document
  }
  const read = async () => {
    const error = fail({ kind: 'read' })
    if (error) throw error
    return document
  }
  const draft = new Draft(document, { send, read, renew: async () => document })
  return {
    draft,
    sent,
    kinds: () => sent.map(({ kind }) => kind),
    amounts: () => draft.rows.map(({ amount }) => amount),
  }
}
const refused = new Error('Nein')

test('joins quick keystrokes into one request, and sends them before a later move', async () => {
  const { draft, sent } = open()
  for (const note of ['B', 'Be', 'Bet']) draft.changeHead({ note })
  draft.changeHead({ yourSign: 'x' })
  expect(sent).toEqual([])
  draft.change({ kind: 'move', row: '1', before: '3' })
  await vi.runAllTimersAsync()
  expect(sent).toMatchObject([{ kind: 'head', values: { note: 'Bet', yourSign: 'x' } }, { kind: 'move' }])
})

test('sends only the amount of a booking that was typed last', async () => {
  const { draft, sent } = open()
  draft.changeHead({ note: 'B' })
  draft.leaveRow()
  for (const values of [{ proportionDM: 100 }, { vat: 7 }, { valueNet: 100 }])
    draft.change({ kind: 'edit', row: '1', values })
  draft.leaveRow()
  await vi.runAllTimersAsync()
  expect(sent.at(-1)).toMatchObject({ kind: 'edit', values: { vat: 7, valueNet: 100 } })
  expect(sent.at(-1)).not.toHaveProperty('values.proportionDM')
})

test('sends only changed custom fields, and keeps typed values when an older answer arrives', async () => {
  const { draft, sent } = open()
  const type = (key: number, value: string) => draft.changeHead({ customFieldList: [{ key, value }] })
  type(1, 'ab')
  await vi.advanceTimersByTimeAsync(300)
  type(1, 'abc')
  await vi.advanceTimersByTimeAsync(100)
  type(2, 'x')
  expect(draft.head.customFieldList).toEqual([{ key: 1, value: 'abc' }])
  await vi.runAllTimersAsync()
  expect(sent.map((change) => change.kind === 'head' && change.values.customFieldList)).toEqual([
    [{ key: 1, value: 'ab' }],
    [
      { key: 1, value: 'abc' },
      { key: 2, value: 'x' },
    ],
  ])
})

test('shows an edited row at once, and sends its last values when the user leaves it', async () => {
  const { draft, kinds, amounts } = open()
  for (const amount of [7, 8, 1]) draft.change({ kind: 'edit', row: '1', values: { amount } })
  await vi.advanceTimersByTimeAsync(60_000)
  expect([kinds(), amounts(), [...draft.busy]]).toEqual([[], [1, 2, 3], ['1']])
  const untouched = draft.rows[1]
  draft.leaveRow()
  draft.change({ kind: 'edit', row: '1', values: { amount: 9 } })
  draft.leaveRow()
  await vi.runAllTimersAsync()
  expect([kinds(), draft.rows[0]]).toEqual([['edit', 'edit'], { key: '1', id: 1, amount: 9, sum: 90 }])
  expect(draft.rows[1]).toBe(untouched)
})

test('does not send a row while the user is typing in it, even if earlier requests are slow', async () => {
  const { draft, sent } = open()
  for (const row of ['1', '2']) {
    draft.change({ kind: 'edit', row, values: { amount: 5 } })
    draft.leaveRow()
  }
  draft.change({ kind: 'edit', row: '3', values: { amount: 1 } })
  await vi.advanceTimersByTimeAsync(1000)
  draft.change({ kind: 'edit', row: '3', values: { amount: 12 } })
  await draftLeft(draft)
  expect(sent).toMatchObject([5, 5, 12].map((amount) => ({ values: { amount } })))
})

test('keeps the key of a new row, and can change and remove it before the server has answered', async () => {
  const { draft, kinds } = open()
  draft.change({ kind: 'add', row: 'new', values: { positionKind: 'STANDARD' } })
  draft.change({ kind: 'edit', row: 'new', values: { amount: 5 } })
  await draftLeft(draft)
  expect(draft.rows.at(-1)).toEqual({ key: 'new', id: 4, amount: 5, sum: 50 })
  draft.change({ kind: 'remove', rows: ['new'] })
  await vi.runAllTimersAsync()
  expect([draft.rows.length, kinds()]).toEqual([3, ['add', 'edit', 'remove']])
})

test('sends a new row and what is typed into it when its article is found, or when another one is chosen', async () => {
  const answer = vi.fn()
  const { draft, sent } = open(answer)
  const find = (found: Promise<AnyRecord>) =>
    draft.change({ kind: 'add', row: 'new', values: { amount: 1 }, find: () => found })
  const nothing = new NotSent('Nichts gefunden')
  find(Promise.reject(nothing))
  draft.change({ kind: 'edit', row: 'new', values: { amount: 5 } })
  draft.change({ kind: 'edit', row: '1', values: { amount: 7 } })
  await draftLeft(draft)
  expect([sent.length, draft.refusals.get('new')?.error, draft.rows.at(-1)]).toEqual([
    1,
    nothing,
    { key: 'new', amount: 5 },
  ])

  find(new Promise((resolve) => setTimeout(() => resolve({ articleId: 3, amount: 1 }), 500)))
  const save = draft.save()
  await vi.advanceTimersByTimeAsync(400)
  expect([sent.length, draft.rows.at(-1)]).toEqual([1, { key: 'new', amount: 5 }])
  await vi.runAllTimersAsync()
  await save
  expect(sent.slice(1)).toMatchObject([
    { kind: 'add', values: { articleId: 3 } },
    { kind: 'edit', row: 'new', values: { amount: 5 } },
    { kind: 'save' },
  ])
  expect([draft.refusals.size, draft.rows.map(({ amount }) => amount)]).toEqual([0, [7, 2, 3, 5]])
  // The search does not make the draft look lost.
  expect(answer).not.toHaveBeenCalledWith({ kind: 'read' })
})

test('repeats the search for an article while the server is away, and a save fails at once', async () => {
  const { draft, sent } = open()
  const find = vi.fn().mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue({ articleId: 3 })
  draft.change({ kind: 'add', row: 'new', values: { amount: 1 }, find })
  await expect(draft.save()).rejects.toThrow('Failed to fetch')
  expect([draft.isServerAway, draft.refusals.size]).toEqual([true, 0])
  await vi.runAllTimersAsync()
  expect([draft.isServerAway, sent]).toMatchObject([false, [{ kind: 'add', values: { articleId: 3 } }]])
})

test.each([
  ['refused', () => Promise.reject(new NotSent('Nichts gefunden'))],
  ['found', () => Promise.resolve({ articleId: 2 })],
])('another article that is chosen while the first is being %s takes its place', async (_, first) => {
  const { draft, sent } = open()
  const find = (found: Promise<AnyRecord>) =>
    draft.change({ kind: 'add', row: 'new', values: { amount: 1 }, find: () => found })
  find(first())
  find(Promise.resolve({ articleId: 3 }))
  await draftLeft(draft)
  expect([draft.refusals.size, draft.rows.at(-1)?.key]).toEqual([0, 'new'])
  expect(sent).toMatchObject([{ kind: 'add', values: { articleId: 3 } }])
})

test.each([
  ['head', { kind: 'head', values: { note: 'B' }, answers: [] }, ''],
  ['edit', { kind: 'edit', row: '2', values: { amount: 5 } }, '2'],
] as const)(
  'a refused change of the %s stops the save, stays as typed and goes again',
  async (kind, change, subject) => {
    let isRefusing = true
    const { draft, kinds } = open((change) => isRefusing && change.kind === kind && refused)
    draft.change(change)
    const save = draft.save()
    const outcome = expect(save).rejects.toBe(refused)
    await vi.runAllTimersAsync()
    await outcome
    expect([kinds(), draft.isDirty, draft.refusals.get(subject)?.error]).toEqual([[kind], true, refused])
    expect(kind === 'edit' ? draft.rows[1]!.amount : 5).toBe(5)

    isRefusing = false
    const again = draft.save()
    draft.changeHead({ yourSign: 'typed meanwhile' })
    await vi.runAllTimersAsync()
    await again
    expect([kinds(), draft.isDirty, draft.refusals.size]).toEqual([[kind, kind, 'save', 'head'], true, 0])
  },
)

test.each([
  ['head', (note: string) => ({ kind: 'head', values: { note }, answers: [] }) as const],
  ['edit', (note: string) => ({ kind: 'edit', row: '2', values: { note } }) as const],
])('keeps and saves what is typed in the %s while an earlier value is being refused', async (_, typed) => {
  const { draft, kinds } = open((change) => 'values' in change && change.values.note === '1' && refused)
  draft.change(typed('1'))
  draft.leaveRow()
  await vi.advanceTimersByTimeAsync(50)
  draft.change(typed('12'))
  const save = draft.save()
  await vi.runAllTimersAsync()
  await save
  expect([draft.head.note, draft.rows[1]!.note]).toContain('12')
  expect([kinds().length, draft.refusals.size]).toEqual([3, 0])
})

test('keeps a text that is not a number and the other values of its row, and sends them when it is corrected', async () => {
  const { draft, sent, amounts } = open()
  const edit = (values: AnyRecord) => draft.change({ kind: 'edit', row: '2', values })
  edit({ amount: new Unreadable('12,,50'), unit: 'kg' })
  const outcome = expect(draft.save()).rejects.toBeInstanceOf(NotSent)
  await vi.runAllTimersAsync()
  await outcome
  expect([sent, amounts().map(String), [...draft.refusals.keys()]]).toEqual([[], ['1', '12,,50', '3'], ['2']])
  edit({ amount: 12.5 })
  draft.leaveRow()
  await vi.runAllTimersAsync()
  expect([sent, draft.refusals.size]).toMatchObject([[{ values: { amount: 12.5, unit: 'kg' } }], 0])
})

test('forgets refused values when their row is removed', async () => {
  const { draft, kinds } = open(({ kind }) => kind === 'edit' && refused)
  draft.change({ kind: 'edit', row: '2', values: { amount: 5 } })
  await draftLeft(draft)
  draft.change({ kind: 'remove', rows: ['2'] })
  const save = draft.save()
  await vi.runAllTimersAsync()
  await save
  expect([kinds(), draft.isDirty]).toEqual([['edit', 'remove', 'save'], false])
})

test('removes and saves a row whose last edit is refused meanwhile', async () => {
  const { draft, kinds } = open(({ kind }) => kind === 'edit' && refused)
  draft.change({ kind: 'edit', row: '2', values: { amount: 5 } })
  draft.leaveRow()
  draft.change({ kind: 'remove', rows: ['2'] })
  const save = draft.save()
  await vi.runAllTimersAsync()
  await save
  expect([kinds(), draft.refusals.size]).toEqual([['edit', 'remove', 'save'], 0])
})

test('keeps what is typed into a row during a save, even if the save replaces the ids', async () => {
  const { draft } = open()
  const save = draft.save()
  await vi.advanceTimersByTimeAsync(50)
  draft.change({ kind: 'edit', row: '2', values: { amount: 5 } })
  await draftLeft(draft)
  await save
  expect([draft.rows[1], draft.isDirty]).toEqual([{ key: '2', id: 102, amount: 5, sum: 50 }, true])
})

const brokenBy = (status: number) =>
  new ServerError(`Status ${status}`, { response: new Response(null, { status }), bodyText: '' })

test.each([
  ['a connection', new TypeError('fetch failed')],
  ['a session', brokenBy(401)],
])('without %s changes are sent again, and a save fails at once', async (_, error) => {
  let isAway = true
  const { draft, kinds, amounts } = open(() => isAway && error)
  draft.change({ kind: 'add', row: 'new', values: { amount: 1 } })
  draft.change({ kind: 'edit', row: '1', values: { amount: 4 } })
  const outcome = expect(draft.save()).rejects.toThrow(error)
  await vi.advanceTimersByTimeAsync(200)
  await outcome
  expect(amounts()).toEqual([4, 2, 3, 1])
  isAway = false
  await vi.runAllTimersAsync()
  await draftLeft(draft)
  expect(kinds()).toEqual(['add', 'add', 'edit'])
  expect(amounts()).toEqual([4, 2, 3, 1])
})

test('repeats changes for two minutes while the server is away, however often the user leaves a row', async () => {
  let isAway = true
  const { draft, amounts } = open(() => isAway && brokenBy(503))
  for (const [index, row] of ['a', 'b', 'c'].entries()) {
    draft.change({ kind: 'add', row, values: {} })
    draft.change({ kind: 'edit', row, values: { amount: index } })
    for (let times = 0; times < 10; times++) draft.leaveRow()
    await vi.advanceTimersByTimeAsync(30_000)
  }
  draft.change({ kind: 'remove', rows: ['2'] })
  expect([amounts(), draft.isServerAway, draft.refusals.size]).toEqual([[1, 3, 0, 1, 2], true, 0])
  isAway = false
  await draftLeft(draft)
  expect([amounts(), draft.isServerAway, draft.rows.at(-1)]).toMatchObject([[1, 3, 0, 1, 2], false, { sum: 20 }])
})

test.each([
  ['the server refuses', refused],
  ['the server fails to add for too long', brokenBy(502)],
])('a new row that %s stays marked in its place, while later changes go on', async (_, error) => {
  let isRefusing = true
  const { draft, amounts } = open((change) => isRefusing && change.kind === 'add' && change.row === 'new' && error)
  draft.change({ kind: 'add', row: 'new', before: '2', values: {} })
  draft.change({ kind: 'edit', row: 'new', values: { amount: 7 } })
  draft.change({ kind: 'add', row: 'above', before: 'new', values: {} })
  draft.change({ kind: 'edit', row: '3', values: { amount: 9 } })
  await draftLeft(draft)
  draft.change({ kind: 'add', row: 'last', values: { amount: 5 } })
  await draftLeft(draft)
  expect([amounts(), [...draft.refusals.keys()]]).toEqual([[1, 1, 7, 2, 9, 1], ['new']])
  expect(draft.rows.map(({ id }) => !!id)).toEqual([true, true, false, true, true, true])

  isRefusing = false
  const shown = draft.rows.map(({ key }) => key)
  const save = draft.save()
  await vi.runAllTimersAsync()
  await save
  expect([draft.rows.map(({ key }) => key), draft.refusals.size, draft.rows[2]]).toMatchObject([shown, 0, { sum: 70 }])
})

test('a refused new row can be removed, and a refused removal marks the row', async () => {
  const { draft, kinds } = open(({ kind }) => (kind === 'add' || kind === 'remove') && refused)
  draft.change({ kind: 'add', row: 'new', values: {} })
  await draftLeft(draft)
  draft.change({ kind: 'remove', rows: ['new'] })
  expect([draft.rows.length, draft.refusals.size]).toEqual([3, 0])
  draft.change({ kind: 'remove', rows: ['2'] })
  await draftLeft(draft)
  expect([kinds(), draft.rows.length, [...draft.refusals.keys()]]).toEqual([['add', 'remove'], 3, ['2']])
})

test.each([
  ['removal', { kind: 'remove', rows: ['1', '2'] }, ['1', '2']],
  ['move', { kind: 'move', row: '1', before: '3' }, ['1']],
] as const)('a refused %s stops the save behind it, and is over', async (_, change, marked) => {
  const { draft, kinds } = open(({ kind }) => kind === change.kind && refused)
  const save = async () => (await Promise.allSettled([draft.save(), vi.runAllTimersAsync()]))[0].status
  const marks = () => [draft.rows.map(({ key }) => key), [...draft.refusals.keys()]]
  draft.change(change)
  expect([await save(), ...marks()]).toEqual(['rejected', ['1', '2', '3'], marked])
  expect([await save(), ...marks(), kinds()]).toEqual(['fulfilled', ['1', '2', '3'], [], [change.kind, 'save']])
})

test('a refused new row stays between its neighbours when others are removed and moved', async () => {
  const { draft } = open(({ kind }) => kind === 'add' && refused)
  const keys = () => draft.rows.map(({ key }) => key)
  for (const row of ['b', 'a']) draft.change({ kind: 'add', row, before: '3', values: {} })
  await draftLeft(draft)
  const [first, second] = keys().slice(2)
  draft.change({ kind: 'remove', rows: ['2'] })
  await draftLeft(draft)
  expect(keys()).toEqual(['1', first, second, '3'])
  draft.change({ kind: 'remove', rows: [first!] })
  expect(keys()).toEqual(['1', second, '3'])
  draft.change({ kind: 'move', row: '3', before: second })
  await draftLeft(draft)
  expect(keys()).toEqual(['1', '3', second])
})

test('an outage does not count the time without a connection', async () => {
  let error: unknown = new TypeError('fetch failed')
  const { draft, kinds } = open(() => error)
  draft.change({ kind: 'remove', rows: ['2'] })
  await vi.advanceTimersByTimeAsync(180_000)
  error = brokenBy(503)
  await vi.advanceTimersByTimeAsync(60_000)
  expect([draft.refusals.size, draft.isServerAway]).toEqual([0, true])
  error = undefined
  await draftLeft(draft)
  expect([draft.rows.length, kinds().at(-1)]).toEqual([2, 'remove'])
})

test('gives up after ten seconds on a change that the server fails to process', async () => {
  const { draft, sent } = open(({ kind }) => kind === 'move' && brokenBy(500))
  draft.change({ kind: 'move', row: '1', before: '3' })
  draft.changeHead({ note: 'B' })
  await vi.advanceTimersByTimeAsync(11_000)
  expect([sent.at(-1)!.kind, [...draft.refusals.keys()]]).toEqual(['head', ['1']])
})

test('gives up on a change with which the server loses the draft each time', async () => {
  const document = { positionList: [] }
  const send = vi.fn(() => Promise.reject(refused))
  const draft = new Draft(document, { send, read: async () => undefined, renew: async () => document })
  draft.changeHead({ note: 'B' })
  await vi.runAllTimersAsync()
  expect([send.mock.calls.length, draft.refusals.size]).toEqual([2, 1])
})

test('sends a change of a lost draft again, even if the first attempt to renew the draft fails', async () => {
  const document = { positionList: [] }
  let isLost = true
  const send: Send = async (change) => {
    if (isLost) throw refused
    return { ...document, ...('values' in change && change.values) }
  }
  const renew = vi.fn(async () => {
    if (renew.mock.calls.length === 1) throw new TypeError('fetch failed')
    isLost = false
    return document
  })
  const draft = new Draft(document, { send, read: async () => (isLost ? undefined : document), renew })
  draft.changeHead({ note: 'B' })
  await vi.runAllTimersAsync()
  expect([draft.head, draft.refusals.size]).toEqual([{ note: 'B' }, 0])
})

test('drops the changes of a row that the server refused to add', async () => {
  const { draft, kinds } = open(({ kind }) => kind === 'add' && refused)
  draft.change({ kind: 'add', row: 'new', values: {} })
  draft.change({ kind: 'edit', row: 'new', values: { amount: 5 } })
  draft.change({ kind: 'remove', rows: ['new'] })
  await draftLeft(draft)
  expect([kinds(), draft.rows.length, draft.busy.size]).toEqual([['add'], 3, 0])
})

test('drops changes of rows that the server replaces', async () => {
  const { draft, kinds, amounts } = open()
  draft.change({ kind: 'rebuild', rows: ['1', '2', '3'], orders: [], deliveryNotes: [] })
  draft.change({ kind: 'edit', row: '1', values: { amount: 5 } })
  await draftLeft(draft)
  expect([kinds(), amounts()]).toEqual([['rebuild'], [8]])
})

test('sends a signature with the next save, and removes an unsaved one without a trace', async () => {
  const { draft, sent } = open()
  const signature = { id: 'drawn' }
  draft.sign(signature)
  expect([draft.signature, draft.isDirty, sent]).toEqual([signature, true, []])
  draft.sign(null)
  expect([draft.signature, draft.isDirty]).toEqual([null, false])

  draft.sign(signature)
  const save = draft.save()
  await vi.runAllTimersAsync()
  await save
  expect([sent, draft.isDirty]).toMatchObject([[{ kind: 'save', signature }], false])

  draft.stored = { ...draft.stored, signature: { id: 7 } }
  draft.sign(null)
  expect([draft.signature, draft.isDirty]).toEqual([null, true])
})

test.each([
  ['keeps the status that a colleague has given the document', {}, [{ isClosed: true }]],
  ['sends the status that the user has chosen', { isClosed: false }, [{ isClosed: false }]],
])('a save %s', async (_, chosen, expected) => {
  const { draft, sent } = open()
  if ('isClosed' in chosen) {
    draft.changeHead(chosen)
    await vi.runAllTimersAsync()
  }
  draft.followStatus({ isClosed: true })
  void draft.save()
  await vi.runAllTimersAsync()
  expect(sent.flatMap((change) => (change.kind === 'head' ? change.values : []))).toEqual(expected)
  expect(sent.at(-1)!.kind).toBe('save')
})

test('counts the new index as the server does, for single rows and for bills of materials', () => {
  const rows = [{ key: 'a' }, { key: 'b', positionKind: 'STUECKLISTE' }, { key: 'c' }, { key: 'd' }] as DraftRow[]
  expect([serverIndex(rows, 'a', 'd'), serverIndex(rows, 'b', 'd'), serverIndex(rows, 'd', 'a')]).toEqual([2, 3, 0])
  expect([serverIndex(rows, 'a'), serverIndex(rows, 'b')]).toEqual([3, 4])
})

async function draftLeft(draft: Draft) {
  draft.leaveRow()
  await vi.runAllTimersAsync()
}
