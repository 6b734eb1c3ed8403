import { renderHook } from '@testing-library/react'
import type { MouseEvent } from 'react'
import { expect, test, vi } from 'vitest'
import { useCustomActions } from './customActions.tsx'
import type { CustomAction } from './types.ts'

const handler = vi.fn()
const action = (actionKey: string, mode: CustomAction['mode'], more?: Partial<CustomAction>): CustomAction => ({
  actionKey,
  mode,
  title: actionKey,
  IconComponent: () => null,
  handler,
  ...more,
})
const left = [
  action('new', 'Add'),
  action('open', 'Edit', { sections: ['mobile', 'preview'] }),
  action('merge', 'Delete'),
  action('link', 'Edit', { getHref: (id) => `/x/${id}` }),
]

test.each([
  { ids: [], offered: ['new'] },
  { ids: [7], offered: ['new', 'open', 'merge', 'link'] },
  { ids: [7], section: 'toolbar', offered: ['new', 'merge', 'link'] },
  { ids: [7, 8], offered: ['new', 'merge'] },
  { ids: [7, 8], section: 'toolbar', offered: ['new'] },
  { ids: [7, 8], section: 'selection', offered: ['merge'] },
  { ids: [7, 8], skipMode: true, offered: ['new', 'open', 'merge', 'link'] },
] as const)('offers what fits the selection: %j', ({ ids, offered, ...place }) => {
  const { result } = renderHook(() => useCustomActions({ custom: { left }, selectedRowsIdsList: [...ids], ...place }))
  expect(result.current.left?.map(({ actionKey }) => actionKey)).toEqual(offered)
})

test('deletes work on all selected records, everything else on the first', () => {
  const records = [{ id: 7 }, { id: 8 }]
  const { result } = renderHook(() =>
    useCustomActions({ custom: { left }, selectedRowsIdsList: [7, 8], selectedRowsData: records, skipMode: true }),
  )
  const event = {} as MouseEvent
  const bound = Object.fromEntries(result.current.left!.map((entry) => [entry.actionKey, entry]))
  bound.merge!.onClick?.(event)
  expect(handler).toHaveBeenLastCalledWith([7, 8], event, records)
  bound.open!.onClick?.(event)
  expect(handler).toHaveBeenLastCalledWith(7, event, records[0])
  expect(bound.link).toMatchObject({ href: '/x/7' })
})
