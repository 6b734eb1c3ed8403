import { Check } from 'lucide-react'
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import { CustomFieldsProvider } from '../../data/customFields.tsx'
import { LockObjectProvider } from '../../data/locks.tsx'
import type { DataFilter } from '../../data/request.ts'
import { t, useT } from '../../i18n/texts.ts'
import { useArticlePriceColumns } from '../../tables/articlePrices.ts'
import { FilterType } from '../../tables/filters/filterTypes.ts'
import { createTable } from '../../tables/grid/table.ts'
import type { TableState } from '../../tables/grid/types.ts'
import { TableContext } from '../../tables/grid/useTable.tsx'
import { useColumnLayoutSettings } from '../../tables/useColumnLayoutSettings.ts'
import { useEntityTableData } from '../../tables/useEntityTableData.ts'
import { useLeftAreaSize } from '../../tables/view/LeftArea.tsx'
import { Table } from '../../tables/view/Table.tsx'
import { TableToolbar } from '../../tables/view/TableToolbar.tsx'
import type { TableActions } from '../../tables/view/types.ts'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { ArticleGroups } from './ArticleGroups.tsx'
import css from './ArticleList.module.css'
import type { ArticleListProps } from './ArticleList.tsx'
import { articles } from './articles.ts'
import { DraggableRecords } from './DraggableRecords.tsx'

interface Props extends ArticleListProps {
  /** The button that collapses the list, shown at the left end of the toolbar. */
  toggle: ReactNode
  /** Whether the search takes the focus. */
  autoFocus: boolean
}

/** Hides discontinued articles until the user changes the filter. */
const atStart = (): Partial<TableState> => ({
  sortBy: [{ id: 'name', desc: false }],
  filters: [
    {
      id: 'isShutDown',
      value: { filterType: FilterType.Boolean, value: [{ id: false, name: t('BOOLEAN_FILTER.false') }] },
    },
  ],
})

export const ArticleTable = (props: Props) => (
  <LockObjectProvider entity="article">
    <CustomFieldsProvider entity="article">
      <Articles {...props} />
    </CustomFieldsProvider>
  </LockObjectProvider>
)

function Articles({ disabled = false, onAdd, onAddTitle, toggle, autoFocus }: Props) {
  const t = useT()
  const [table] = useState(() => createTable({ entity: 'article' }, atStart()))
  const [groupsSize, resizeGroups] = useLeftAreaSize()
  const [groups, setGroups] = useState<readonly number[]>()
  const prefilter = useMemo((): DataFilter => (groups ? [{ groupId: { $in: [...groups] } }] : []), [groups])
  const { selected, ...view } = useEntityTableData({
    table,
    list: articles,
    prefilter,
    additionalColumns: useArticlePriceColumns(),
    ...useColumnLayoutSettings({ layout: 'table', entityType: 'PositionsArticle' }),
  })
  const toolbar = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (autoFocus) toolbar.current?.querySelector('input')?.focus()
  }, [autoFocus])
  const actions: TableActions = {
    resetColumns: table.resetColumns,
    custom: {
      left: disabled
        ? []
        : [
            {
              actionKey: 'apply',
              mode: 'oneSelected',
              IconComponent: Check,
              title: t('COMMON.APPLY_SELECTION'),
              onClick: () => selected[0] && onAdd(selected[0]),
            },
          ],
    },
  }
  return (
    <TableContext value={table}>
      <div className={css.list}>
        <div ref={toolbar} className={css.toolbar}>
          {toggle}
          <TableToolbar actions={actions} isOneLine />
        </div>
        <div className={css.body}>
          <ResizableArea
            className={css.groups}
            handles="right"
            size={groupsSize}
            minWidth={100}
            maxWidth={800}
            onResize={resizeGroups}
          >
            <ArticleGroups disabled={disabled} onSelect={setGroups} onAddTitle={onAddTitle} />
          </ResizableArea>
          <DraggableRecords disabled={disabled} className={`${css.rows} ${disabled ? css.idle : ''}`}>
            <Table
              {...view}
              hideToolbar
              selectableMultiple={false}
              actions={actions}
              onRowDoubleClick={(id) => {
                const article = table.rows.find(({ original }) => original.id === id)?.original
                if (article && !disabled) onAdd(article)
                return true
              }}
            />
          </DraggableRecords>
        </div>
      </div>
    </TableContext>
  )
}
