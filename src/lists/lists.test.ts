import { expect, test } from 'vitest'
import { translateFieldPath } from '../data/fieldPaths.ts'
import { requestFields } from '../tables/compileSchema.ts'
import { getColumnId } from '../tables/schema.ts'
import { customerList } from './crm/customers.tsx'
import { supplierList } from './crm/suppliers.tsx'

test.each([customerList, supplierList])('the server knows every path of the list of $entity', (schema) => {
  expect(() => requestFields(schema, schema.columns)).not.toThrow()
  for (const column of schema.columns) {
    if (column.filterable) translateFieldPath(column.filterField || getColumnId(column), schema.entity)
    if (column.groupable) translateFieldPath(getColumnId(column), schema.entity)
    if (column.sortable) translateFieldPath(column.accessor as string, schema.entity)
  }
})
