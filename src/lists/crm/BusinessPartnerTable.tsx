import { type ReactNode, useCallback } from 'react'
import { EntityTable, type EntityTableProps } from '../../tables/EntityTable.tsx'
import type { TableRecord } from '../../tables/grid/types.ts'
import type { TableSchema } from '../../tables/schema.ts'
import { useEntityTable } from '../../tables/useEntityTable.ts'
import { useFileActions } from '../useFileActions.ts'

interface Props extends Partial<EntityTableProps> {
  schema: TableSchema
  quickFilters: ReactNode
}

/** What the lists of customers and suppliers have in common: by name, closed ones faded, narrowed down from the side. */
export function BusinessPartnerTable({ schema, quickFilters, ...given }: Props) {
  const { prepareRowDisplayModifiers, ...list } = useEntityTable({ schema, defaultSort: byName })
  const { fileActionDefinitions } = useFileActions({ entity: schema.entity })
  const rowModifiers = useCallback(
    (record: TableRecord) => ({ ...prepareRowDisplayModifiers(record), isFaded: record.extinct === -1 }),
    [prepareRowDisplayModifiers],
  )
  return (
    <EntityTable
      areas={{ left: { content: quickFilters, resizable: true } }}
      actions={{ custom: { left: fileActionDefinitions } }}
      prepareRowDisplayModifiers={rowModifiers}
      {...list}
      {...given}
    />
  )
}

const byName = [{ field: 'name', direction: 'ASCENDING' }] as const
