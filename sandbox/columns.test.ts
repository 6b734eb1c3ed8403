import { expect, test } from 'vitest'
import { translateFieldPath } from '../src/data/fieldPaths.ts'
import type { ListDefinition } from '../src/tables/defineList.ts'
import { valuesAt } from './query.ts'
import { Sandbox } from './sandbox.ts'

const store = new Sandbox({ today: '2026-03-18' }).store(1)
const modules = import.meta.glob<{ list?: ListDefinition }>('../src/lists/**/*.tsx', { eager: true })
const lists = Object.values(modules).flatMap(({ list }) => list ?? [])

test.each(lists)('$entity has data in every column and for every filter', ({ entity, columns }) => {
  const rows = store.all(entity)
  const paths = columns.flatMap(({ id, accessor = id, filter, groupable }) => [
    String(accessor),
    ...(groupable === false ? [] : [id]),
    ...(typeof filter === 'object' && filter.field ? [filter.field] : []),
  ])
  const empty = paths.filter((path) => {
    const values = valuesAt(entity, translateFieldPath(path, entity), store)
    return !rows.some((row) => values(row).some((value) => value != null && value !== ''))
  })
  expect(empty).toEqual([])
})
