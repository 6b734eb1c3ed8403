import { useEffect, useEffectEvent, useMemo } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FilterType } from '../../tables/filters/filterTypes.ts'
import { useTable } from '../../tables/grid/stateBag.tsx'
import type { GridRow } from '../../tables/grid/types.ts'
import { TableStateUrlProvider } from '../../tables/TableStateUrlProvider.tsx'
import { useColumnLayoutSettings } from '../../tables/useColumnLayoutSettings.ts'
import { useEntityTableData } from '../../tables/useEntityTableData.ts'
import { TableEntityContext } from '../../tables/view/contexts.tsx'
import { Table } from '../../tables/view/Table.tsx'
import { maskPath } from '../../ui/screens/openMask.tsx'
import { type FileItem, useFilePage } from '../filePageContext.ts'
import { useOpenRecord } from '../useOpenRecord.ts'
import { useWidgetGroups } from '../WidgetGroups.tsx'
import { AddFileMenu } from './AddFileMenu.tsx'
import css from './ChronoFileList.module.css'
import { chronicleOf, filedUnder, recordOf, rowId } from './list.tsx'

const tableEntity = { entityType: 'chronoFileItem' } as const

/** All records that are filed here, the latest first. */
export function ChronoFileList() {
  const { type } = useFilePage()
  return (
    <div className={css.frame}>
      <TableEntityContext value={tableEntity}>
        <TableStateUrlProvider list={chronicleOf(type)} entityType="chronoFileItem" isPage>
          <ChronoFileTable />
        </TableStateUrlProvider>
      </TableEntityContext>
      <AddFileMenu />
    </div>
  )
}

function ChronoFileTable() {
  const file = useFilePage()
  const { type, id, contactId, path, choose } = file
  const table = useTable()
  const { arrangement, onArrange } = useColumnLayoutSettings({ layout: 'table', entityType: 'chronoFileItem' })
  table.receive({ arrangement, onArrange, rowId })
  const prefilter = useMemo(() => filedUnder({ type, id, contactId }), [type, id, contactId])
  const list = useEntityTableData({ schema: chronicleOf(type), prefilter })
  useFilterByPerson()

  const { mayOpen, open } = useOpenRecord()
  const [selected] = table.selectedFlatRows
  const chosen = selected && recordOf(selected.original)
  const hrefOf = (record: FileItem) => maskPath(path, record)
  const openRow = ({ original }: GridRow) => {
    const record = recordOf(original)
    if (record) open(record.entity, hrefOf(record))
  }
  const groups = useWidgetGroups()
  const hasPreview = ({ entity }: FileItem) =>
    groups.some(({ widgets }) => widgets.some((widget) => widget.entity === entity))
  const isWide = useIsScreenFrom('lg')
  const chooseOrOpen = (_: unknown, row: GridRow) => {
    const record = recordOf(row.original)
    if (record && !hasPreview(record)) openRow(row)
    else table.setSelectedRows([row.id])
  }
  return (
    <Table
      {...list}
      hideToolbar
      noLockableEntity
      selectableMultiple={false}
      actions={{
        groupingEnabled: false,
        resetColumns: table.resetColumns,
        edit:
          chosen && mayOpen(chosen.entity)
            ? { handler: () => openRow(selected), getHref: () => hrefOf(chosen) }
            : undefined,
      }}
      // On small screens the preview would cover the list, so records without a preview open directly.
      onRowClick={isWide ? undefined : chooseOrOpen}
      onRowDoubleClick={() => {
        if (selected) openRow(selected)
        return true
      }}
      onSelectedRowsChange={([row]) => {
        const record = row && recordOf(row.original)
        choose(record && hasPreview(record) ? { ...record, release: () => table.setSelectedRows([]) } : undefined)
      }}
    />
  )
}

/** Sets the filter of the contact column to the selected contact. */
function useFilterByPerson() {
  const { type, contactId, contactName } = useFilePage()
  const table = useTable()
  const setPeople = useEffectEvent((change: (people: { id: number }[]) => { id: number }[]) => {
    const column = table.columnsById.Contact
    const people = change(column?.filterValue?.value ?? [])
    column?.setFilter(people.length ? { value: people, filterType: FilterType.Picker } : null)
  })
  const person = type !== 'project' && contactName ? contactId : undefined
  useEffect(() => {
    if (!person) return
    const others = (people: { id: number }[]) => people.filter(({ id }) => id !== person)
    setPeople((people) => [...others(people), { id: person, displayName: contactName }])
    return () => setPeople(others)
  }, [person, contactName])
}
