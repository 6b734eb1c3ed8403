/*
 * Checks how a stored layout becomes widgets, how row rules pick the state of a record, and which
 * filter selects the records of an owner. The helpers build a small layout and flatten the
 * resulting groups, so that a test can compare plain lists. Nothing but console.error is replaced,
 * so type names such as 'Notiz' must exist in the real model.
 */
import { expect, test, vi } from 'vitest'
import type { StoredLayout } from '../core/storedLayouts.ts'
import { matchesRowCondition, recordsOf, rowStateOf, type WidgetDefinition, widgetGroupsOf } from './layoutWidgets.ts'

/**
 * The extra settings go into the entity, not the widget. Id and title both equal the type name,
 * which the expected values rely on.
 */
const list = (entityTypeName: string, more: object = {}) => ({
  id: entityTypeName,
  title: entityTypeName,
  type: 'EntityList',
  config: { entities: [{ entityTypeName, ...more }] },
})
/**
 * With 'KUNDE' the owner is a customer, so readWidget also tests whether the records can be
 * filtered by a customer.
 */
const layoutOf = (...widgets: object[]) =>
  ({
    name: 'Standard',
    layoutType: 'KUNDE',
    definition: [{ id: 'a', name: 'CRM', collapsed: false, type: 'custom', widgets }],
  }) as StoredLayout
const widgetsOf = (layout: StoredLayout, classes: string[] = []) =>
  widgetGroupsOf(layout, classes).flatMap(({ widgets }) => widgets)

test('skips unknown widgets of a layout', () => {
  const chart = { id: 'x', title: 'Chart', type: 'Chart' }
  // Both types are known, but a widget with more than one entity is skipped.
  const two = { ...list('Notiz'), config: { entities: [{ entityTypeName: 'Notiz' }, { entityTypeName: 'Termin' }] } }
  expect(widgetsOf(layoutOf(chart, two, list('Raumschiff'), list('Notiz'))).map(({ entity }) => entity)).toEqual([
    'note',
  ])
  // A group disappears once none of its widgets is left.
  expect(widgetGroupsOf(layoutOf(chart), [])).toEqual([])
})

test('skips a widget if a condition is invalid or its records cannot be filtered by owner', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const filters = [{ nobodyKnows: { $eq: 1 } }]
  // The first widget fails on its own filter, the second on the owner conditions that readWidget
  // appends. This gives two reports.
  const known = widgetsOf(layoutOf(list('Notiz', { filters }), list('ReisekostenabrechnungBeleg'), list('Aufgabe')))
  expect(known.map(({ entity }) => entity)).toEqual(['task'])
  expect(report).toHaveBeenCalledTimes(2)
  report.mockRestore()
})

test('documents have one widget for each class and one for those without', () => {
  // The stored class condition is replaced, while the other one stays at index 0. The class is
  // therefore found in filters[1].
  const filters = [{ infoWindowName: { $eq: 'Old' } }, { documentParentCode: { $eq: '0' } }]
  const widgets = widgetsOf(layoutOf(list('Dokument', { filters })), ['Fotos', 'Pläne'])
  expect(widgets.map(({ id, title, documentClass, filters }) => [id, title, documentClass, filters[1]])).toEqual([
    ['Dokument', 'Dokument', '', { infoWindowName: { $eq: '' } }],
    ['Dokument:Fotos', 'Fotos', 'Fotos', { infoWindowName: { $eq: 'Fotos' } }],
    ['Dokument:Pläne', 'Pläne', 'Pläne', { infoWindowName: { $eq: 'Pläne' } }],
  ])
})

// In the last row undefined !== 5 would be true, but a field that was not loaded never matches.
// Null does take part in the comparison.
test.each([
  ['a value', { status: { $eq: 'ERLEDIGT' } }, true],
  ['all of several values', { status: { $eq: 'ERLEDIGT' }, value: { $ne: 0 } }, false],
  ['one of a list', { status: { $in: ['OFFEN', 'ERLEDIGT'] } }, true],
  ['none of a list', { status: { $nin: ['OFFEN', 'ERLEDIGT'] } }, false],
  ['a nested value', { 'user.id': { $eq: 1 } }, true],
  ['an empty value', { end: { $eq: null } }, true],
  ['a field that was not loaded', { unknown: { $ne: 5 } }, false],
])('a row rule can check %s', (_, condition, matches) => {
  const record = { status: 'ERLEDIGT', value: 0, user: { id: 1 }, end: null }
  expect(matchesRowCondition(condition, record)).toBe(matches)
})

test('reports an invalid condition and applies the others', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  // In order: an operator in place of a field, an unknown operator, and two operators for one
  // field.
  const rules = [
    { condition: { $eq: 5 }, styles: ['done'] },
    { condition: { status: { $like: 'x' } }, styles: ['done'] },
    { condition: { status: { $eq: 'a', $ne: 'b' } }, styles: ['done'] },
    { condition: { status: { $eq: 'OFFEN' } }, styles: ['inactive'] },
  ]
  const ui = { rowModifiers: [{ type: 'StyleModifier', rules }] }
  const [widget] = widgetsOf(layoutOf(list('Notiz', { ui }))) as [WidgetDefinition]
  expect(report).toHaveBeenCalledTimes(3)
  expect(report.mock.lastCall?.[0]).toContain('Layout: Standard')
  expect(rowStateOf(widget, { status: 'OFFEN' })).toBe('inactive')
  // The rejected third rule must have no effect, although its $eq part fits this record.
  expect(rowStateOf(widget, { status: 'a' })).toBeUndefined()
  report.mockRestore()
})

test('separates customers and suppliers with the same id, and includes the sub-projects of a project', () => {
  expect(recordsOf({ type: 'supplier', id: 7, contactId: 3 }, 'note')).toEqual([
    { businessPartnerId: { $eq: '7' } },
    { businessPartnerType: { $eq: 'LIEFERANT' } },
    { contactId: { $eq: '3' } },
  ])
  expect(recordsOf({ type: 'customer', id: 7 }, 'project')).toEqual([{ customerId: { $eq: '7' } }])
  expect(recordsOf({ type: 'project', id: 7 }, 'project')).toEqual([{ parentProjectId: { $eq: '7' } }])
  // For a project both conditions share one $or, since a record belongs either to the project
  // itself or to a sub-project.
  expect(recordsOf({ type: 'project', id: 7 }, 'note')).toEqual([
    { $or: [{ projectId: { $eq: '7' } }, { 'project.parentProject.id': { $eq: '7' } }] },
  ])
})
