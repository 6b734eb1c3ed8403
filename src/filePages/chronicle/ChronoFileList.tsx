/*
 * Shows the records filed under the current customer, supplier or project in one table and
 * connects its selection with the page. The page context supplies the owner and the chosen
 * contact, from which the list definition and the prefilter are built. A selected row goes back to
 * the page through choose if its kind has a preview; otherwise it can be opened in its mask. The
 * chosen contact also appears in the filter of the contact column.
 */
import { useEffect, useEffectEvent, useMemo } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { FilterType } from '../../tables/filters/filterTypes.ts'
import type { GridRow, TableInstance } from '../../tables/grid/types.ts'
import { TableContext } from '../../tables/grid/useTable.tsx'
import { ListAddress, useListTable } from '../../tables/listTable.tsx'
import { useColumnLayoutSettings } from '../../tables/useColumnLayoutSettings.ts'
import { useEntityTableData } from '../../tables/useEntityTableData.ts'
import { Table } from '../../tables/view/Table.tsx'
import { useTableLayout } from '../../tables/view/tableLayout.ts'
import { maskPath } from '../../ui/screens/openMask.tsx'
import { type FileItem, useFilePage } from '../filePageContext.ts'
import { useOpenRecord } from '../useOpenRecord.ts'
import { useWidgetGroups } from '../WidgetGroups.tsx'
import { AddFileMenu } from './AddFileMenu.tsx'
import css from './ChronoFileList.module.css'
import { chronicleOf, filedUnder, recordOf, rowId } from './list.tsx'

/** All records that are filed here, the latest first. */
export function ChronoFileList() {
  const file = useFilePage()
  const { type, id, contactId, path, choose } = file
  // Rebuilt only for another owner; otherwise the table would get a new definition with each
  // render.
  const list = useMemo(() => chronicleOf({ type, id }), [type, id])
  const table = useListTable({ list, entity: 'chronoFileItem', isPage: true, rowId })
  const prefilter = useMemo(() => filedUnder({ type, id, contactId }), [type, id, contactId])
  const isDesk = useIsScreenFrom('md')
  const [chosenLayout] = useTableLayout()
  // The layout chosen by the user counts only below md; from there on it is always the table.
  const layout = isDesk ? 'table' : chosenLayout
  const arrangement = useColumnLayoutSettings({ layout, entityType: 'chronoFileItem' })
  // Only one row can be selected, so the first is the record that the edit action and a double
  // click refer to.
  const {
    selected: [first],
    ...view
  } = useEntityTableData({ table, list, layout, prefilter, ...arrangement })
  useFilterByPerson(table)

  const { mayOpen, open } = useOpenRecord()
  const chosen = first && recordOf(first)
  const hrefOf = (record: FileItem) => maskPath(path, record)
  const openRecord = (record: FileItem | undefined) => record && open(record.entity, hrefOf(record))
  const groups = useWidgetGroups()
  // A kind of record has a preview if some widget on this page shows that entity.
  const hasPreview = ({ entity }: FileItem) =>
    groups.some(({ widgets }) => widgets.some((widget) => widget.entity === entity))
  const isWide = useIsScreenFrom('lg')
  // A row of an unknown kind yields no record and is merely selected, as is a record with a
  // preview.
  const chooseOrOpen = (_: unknown, row: GridRow) => {
    const record = recordOf(row.original)
    if (record && !hasPreview(record)) openRecord(record)
    else table.setSelectedRows([row.id])
  }
  return (
    <div className={css.frame} data-third-bar>
      <TableContext value={table}>
        <ListAddress list={list} entity="chronoFileItem" />
        <Table
          {...view}
          layout={layout}
          hideToolbar={isDesk}
          noLockableEntity
          selectableMultiple={false}
          actions={{
            groupingEnabled: false,
            resetColumns: table.resetColumns,
            edit:
              chosen && mayOpen(chosen.entity)
                ? { handler: () => openRecord(chosen), getHref: () => hrefOf(chosen) }
                : undefined,
          }}
          // On small screens the preview would cover the list, so records without a preview open directly.
          onRowClick={isWide ? undefined : chooseOrOpen}
          onRowDoubleClick={() => {
            openRecord(chosen)
            return true
          }}
          onSelectedRowsChange={([row]) => {
            // Deselecting, or selecting a record without a preview, passes undefined and so clears
            // the page's choice. With release the page can clear the selection in this table.
            const record = row && recordOf(row.original)
            choose(record && hasPreview(record) ? { ...record, release: () => table.setSelectedRows([]) } : undefined)
          }}
        />
      </TableContext>
      <AddFileMenu />
    </div>
  )
}

/** Sets the filter of the contact column to the selected contact. */
function useFilterByPerson(table: TableInstance) {
  const { type, contactId, contactName } = useFilePage()
  // An effect event sees the current table without making it a dependency, so changing the filter
  // does not run the effect again. An empty list of people removes the filter instead of leaving
  // an empty one.
  const setPeople = useEffectEvent((change: (people: { id: number }[]) => { id: number }[]) => {
    const column = table.columnsById.Contact
    const people = change(column?.filterValue?.value ?? [])
    column?.setFilter(people.length ? { value: people, filterType: FilterType.Picker } : null)
  })
  // Projects are left out because their contact column has no filter, and without a name there is
  // nothing to display in it.
  const person = type !== 'project' && contactName ? contactId : undefined
  // Contacts that the user picked stay in the filter: with 5 picked, choosing 7 gives 5 and 7, and
  // changing to 9 first removes 7 and then gives 5 and 9. Filtering before adding avoids a
  // duplicate if the contact is already there.
  useEffect(() => {
    if (!person) return
    const others = (people: { id: number }[]) => people.filter(({ id }) => id !== person)
    setPeople((people) => [...others(people), { id: person, displayName: contactName }])
    return () => setPeople(others)
  }, [person, contactName])
}
