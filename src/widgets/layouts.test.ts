import { expect, it } from 'vitest'
import type { GridLayouts } from '../core/settings/catalogue.ts'
import { arranged, shownLayouts, widgetBelow, withoutWidgets, withWidgets } from './layouts.ts'

const never = () => false
const item = (i: string, more: object = {}) => ({ i, x: 0, y: 0, w: 4, h: 5, ...more })
const at = (...items: object[]) => ({ lg: items }) as unknown as GridLayouts

it('adds a widget only once, below all others, for every width', () => {
  const once = withWidgets(at(item('mails', { y: 2 })), ['tasks', 'mails'], () => ({ x: 1, w: 5 }))
  expect(once.lg).toEqual([item('mails', { y: 2 }), { i: 'tasks', x: 1, y: 7, w: 5, h: 3, minW: 2 }])
  expect(once.xxs).toMatchObject([{ i: 'tasks', y: 0 }, { i: 'mails' }])
  expect(withWidgets(once, ['tasks'])).toEqual(once)
  expect(withoutWidgets(once, ['tasks', 'mails']).lg).toEqual([])
})

it('keeps the height of a collapsed widget when others move', () => {
  const layouts = at(item('tasks'), item('mails', { x: 4, minH: 4 }), item('elsewhere'))
  const isCollapsed = (id: string) => id === 'tasks'
  const shown = shownLayouts(layouts, isCollapsed).lg.filter(({ i }) => i !== 'elsewhere')
  expect(shown).toMatchObject([{ h: 1, isResizable: false }, { h: 5 }])
  const moved = shown.map((item) => ({ ...item, y: item.y + 1 }))
  const after = arranged(layouts, 'lg', moved, isCollapsed)
  expect(after.lg).toEqual([item('tasks', { y: 1 }), item('mails', { x: 4, y: 1, minH: 4 }), item('elsewhere')])
})

it('restores a widget that was stored while it was collapsed, and reads older layouts', () => {
  const old = at(item('tasks', { h: 1 }), item('mails', { h: 1, minH: 4, y: null }), null!, { x: 3 })
  expect(shownLayouts(old, never).lg).toMatchObject([{ h: 3 }, { h: 4, y: 1 }])
  expect(shownLayouts(undefined, never).md).toEqual([])
  expect(shownLayouts({ lg: 'nonsense' } as never, never).lg).toEqual([])
})

it('finds the widget under a dragged one by its records, not by its header or its neighbour', () => {
  const items = [item('tasks'), item('mails', { x: 4 })]
  const below = (x: number, y: number) => widgetBelow(items, item('carried', { x, y }))?.i
  expect([below(0, 0), below(0, 1), below(1, 4), below(3, 2), below(0, 5)]).toEqual([
    undefined,
    'tasks',
    'tasks',
    'mails',
    undefined,
  ])
})
