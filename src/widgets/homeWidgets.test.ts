import { expect, it } from 'vitest'
import type { GridLayouts, HomeWidget } from '../core/settings/catalogue.ts'
import {
  canJoin,
  type HomePageContent,
  joined,
  shownPositions,
  withHomeWidget,
  withoutGrouping,
  withoutHomeWidgets,
} from './homeWidgets.ts'

const list = (id: string): HomeWidget => ({ id, type: 'entityWidget', definition: { entity: 'task' } })
const group = (id: string, ...subWidgetIds: string[]): HomeWidget => ({ id, type: 'widgetGroup', subWidgetIds })
const calendar = { id: 'calendarWidget', type: 'calendarWidget' }
const page = (widgets: HomeWidget[], ...placed: string[]): HomePageContent => ({
  widgets,
  layouts: { lg: placed.map((i, y) => ({ i, x: 0, y: 3 * y, w: 4, h: 3 })) } as GridLayouts,
})
const summary = ({ widgets, layouts }: HomePageContent) => ({
  widgets: widgets.map(({ id, subWidgetIds }) => (subWidgetIds ? { [id]: subWidgetIds } : id)),
  placed: layouts.lg?.map(({ i }) => i),
})

it('adds a new list below all others, for every width', () => {
  const { layouts } = withHomeWidget(list('tasks'))(page([calendar], 'calendarWidget'))
  expect(layouts.lg?.at(-1)).toEqual({ i: 'tasks', x: 1, y: 3, w: 5, h: 3, minW: 2 })
  expect(layouts.xxs).toHaveLength(1)
})

it('groups two lists, adds a third and another group, and ungroups them', () => {
  const lists = ['a', 'b', 'c', 'd'].map(list)
  const start = page([calendar, ...lists, group('old', 'd')], 'calendarWidget', 'a', 'b', 'c', 'old')
  const two = joined('a', 'b', 'Gruppe')(start)
  const made = two.widgets.at(-1)!
  expect(made).toMatchObject({ type: 'widgetGroup', title: 'Gruppe', subWidgetIds: ['a', 'b'] })
  const all = joined('old', made.id, '')(joined('c', made.id, '')(two))
  expect(summary(all)).toEqual({
    widgets: ['calendarWidget', 'a', 'b', 'c', 'd', { [made.id]: ['a', 'b', 'c', 'd'] }],
    placed: ['calendarWidget', made.id],
  })
  const apart = withoutGrouping(made.id)(all)
  expect(summary(apart)).toEqual({
    widgets: ['calendarWidget', 'a', 'b', 'c', 'd'],
    placed: ['calendarWidget', 'a', 'b', 'c', 'd'],
  })
  expect(apart.layouts.lg?.at(-1)).toMatchObject({ x: 0, w: 4, h: 3 })
})

it('shows every widget at every width, except for the leftovers of merged groups', () => {
  const tracker = { id: 'timeTracker', type: 'timeTracker' }
  const widgets = [calendar, tracker, ...['a', 'b', 'c'].map(list), group('old', 'a'), group('g', 'a', 'b')]
  const { lg, md } = shownPositions(page([...widgets, group('empty', 'gone')], 'calendarWidget', 'g'))
  for (const items of [lg, md])
    expect(items.map(({ i, y }) => [i, y])).toEqual([
      ['calendarWidget', 0],
      ['g', 3],
      ['c', 6],
    ])
  expect(shownPositions(page([tracker], 'timeTracker')).md).toHaveLength(1)
})

it('removes a list from its group, and a group with its lists', () => {
  const start = page([list('a'), list('b'), list('c'), group('g', 'a', 'b')], 'c', 'g')
  expect(summary(withoutHomeWidgets(['a'])(start)).widgets).toEqual(['b', 'c', { g: ['b'] }])
  expect(summary(withoutHomeWidgets(['g'])(start))).toEqual({ widgets: ['c'], placed: ['c'] })
})

it.each([
  [list('a'), list('b'), true],
  [list('a'), group('g'), true],
  [group('g'), group('h'), true],
  [group('g'), list('a'), false],
  [calendar, list('a'), false],
  [list('a'), calendar, false],
  [list('a'), list('a'), false],
])('dropping %j into %j is allowed: %s', (carried, target, isAllowed) =>
  expect(canJoin(carried, target)).toBe(isAllowed),
)
