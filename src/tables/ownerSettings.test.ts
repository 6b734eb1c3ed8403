import { expect, it } from 'vitest'
import type { Column } from './columns.ts'
import { readListSettings } from './listSettings.ts'
import { settingsOfOwner } from './ownerSettings.ts'

it("a company's projects include closed ones, even if the user hides these in lists", () => {
  const columns: Column[] = [
    { id: 'customer.id', filter: { type: 'Picker', entity: 'customer' } },
    { id: 'projectStatus.closedStatus', filter: { type: 'ClosedStatus', closedTextKey: '' } },
  ]
  const settings = settingsOfOwner('project', { type: 'customer', id: 22 })!
  const { filters } = readListSettings(settings, columns, { hidesClosed: true })
  expect(filters.map(({ id, value }) => [id, value.filterType, value.value])).toEqual([
    ['customer.id', 'picker', [expect.objectContaining({ id: 22 })]],
    ['projectStatus.closedStatus', 'closedStatus', false],
  ])
})
