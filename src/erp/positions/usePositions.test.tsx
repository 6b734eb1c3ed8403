import { act, renderHook } from '@testing-library/react'
import { useSyncExternalStore } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AnyRecord } from '../../data/request.ts'
import { useFindArticle } from '../../pickers/PositionKindPicker.tsx'
import { Draft } from '../document/draft.ts'
import type { Change } from '../document/draftChanges.ts'
import { Unreadable } from '../grid/unreadable.ts'
import { usePositions } from './usePositions.ts'

vi.mock('../../pickers/PositionKindPicker.tsx', () => ({ useFindArticle: vi.fn() }))
vi.mock('../../ui/layers/deleteDialog.ts', () => ({ useConfirmDelete: () => vi.fn() }))
vi.mock('../articles/useArticleEntry.ts', () => {
  const entryOf = async ({ bomStyle }: AnyRecord) => ({ positionKind: 'STANDARD', bomStyle })
  return { useArticleEntry: () => entryOf }
})
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Positions on a server that answers at once. `articles` answers the searches. */
function open(articles: Record<string, Promise<AnyRecord | undefined>>) {
  vi.mocked(useFindArticle).mockReturnValue((text) => articles[text]!)
  const sent: Change[] = []
  let document = { positionList: [] as AnyRecord[] }
  const draft = new Draft(document, {
    send: async (change, rows) => {
      sent.push(change)
      if (change.kind !== 'add') return document
      const at = rows.findIndex(({ key }) => key === change.before)
      const { positionList } = document
      const added = { ...change.values, id: positionList.length + 1, localId: change.row }
      document = { positionList: positionList.toSpliced(at < 0 ? positionList.length : at, 0, added) }
      return document
    },
    read: async () => document,
    renew: async () => document,
  })
  const { result } = renderHook(() => {
    const rows = useSyncExternalStore(draft.subscribe, () => draft.rows)
    return usePositions(draft, rows, 'offer', false)
  })
  const search = (text: string) => act(() => result.current.actions.addSearch(text))
  const texts = () => draft.rows.map(({ longtext }) => longtext)
  return { draft, result, search, sent, texts }
}
type Opened = ReturnType<typeof open>
const after = (delay: number, article: AnyRecord) =>
  new Promise<AnyRecord>((resolve) => setTimeout(() => resolve(article), delay))

test('a search without an answer marks its position, and later changes are sent', async () => {
  const { draft, search, sent, texts } = open({ Pumpe: new Promise(() => {}), Filter: after(10, { name: 'Filter' }) })
  await search('Pumpe')
  await search('Filter')
  await act(() => vi.advanceTimersByTimeAsync(30_000))
  expect([sent.length, texts(), draft.refusals.size]).toEqual([1, ['Pumpe', 'Filter'], 1])
})

test('the parts of an article that is found late take its place before the save, and the next position stays open', async () => {
  const { draft, result, search, sent, texts } = open({
    Set: after(500, { name: 'Teile', bomStyle: 'BOM_STYLE_2' }),
    Schraube: after(10, { name: 'Schraube' }),
  })
  await search('Set')
  await search('Schraube')
  const { open: cell } = result.current
  const save = draft.save()
  await act(() => vi.advanceTimersByTimeAsync(1000))
  await save
  expect([texts(), sent.map(({ kind }) => kind)]).toEqual([
    ['Teile', 'Schraube'],
    ['add', 'add', 'save'],
  ])
  expect(cell?.column).toBe('amount')
  expect(result.current.open).toEqual(cell)
})

test.each([
  ['leaves it', ({ result }: Opened) => result.current.actions.openCell(undefined), ['add', 'edit']],
  ['saves', ({ draft }: Opened) => void draft.save(), ['add', 'edit', 'save']],
])('the amount of a new row multiplies the parts that replace it when the user %s', async (_, leave, kinds) => {
  const article = { name: 'Teile', bomStyle: 'BOM_STYLE_2', articleKind: 'STUECKLISTE' }
  const opened = open({ Set: after(500, article) })
  const { draft, result, search, sent, texts } = opened
  const wait = () => act(() => vi.advanceTimersByTimeAsync(2000))
  await search('Set')
  const { row } = result.current.open!
  await wait()
  act(() => result.current.actions.edit(row, { amount: 3 }))
  await wait()
  // Nothing is asked or sent while the user may still be typing.
  expect([sent.length, texts()]).toEqual([0, ['Set']])
  act(() => leave(opened))
  await wait()
  expect([texts(), draft.refusals.size]).toEqual([['Teile'], 0])
  expect(sent.map(({ kind }) => kind)).toEqual(kinds)
  expect(sent[1]).toMatchObject({ values: { amount: 3 } })
})

test('a discount above 100 % is not a value', async () => {
  const { draft, result, search } = open({ Pumpe: after(10, { name: 'Pumpe' }) })
  await search('Pumpe')
  await act(() => vi.advanceTimersByTimeAsync(1000))
  const [{ key } = { key: '' }] = draft.rows
  const type = (discount: number) => act(() => result.current.actions.edit(key, { discount }))
  type(150)
  expect(draft.rows[0]!.discount).toEqual(new Unreadable('150'))
  type(100)
  expect(draft.rows[0]!.discount).toBe(100)
})

test('an amount with another unit than the row is accepted when the user changes the unit', async () => {
  const { draft, result, search } = open({ Schulung: after(10, { name: 'Schulung', unit: { name: 'Std.' } }) })
  await search('Schulung')
  await act(() => vi.advanceTimersByTimeAsync(1000))
  const [{ key } = { key: '' }] = draft.rows
  act(() => result.current.actions.edit(key, { amount: new Unreadable('2 days') }))
  for (const unit of ['T', 'Tage']) act(() => result.current.actions.edit(key, { unit }))
  expect(draft.rows).toMatchObject([{ amount: 2, unit: 'Tage' }])
})
