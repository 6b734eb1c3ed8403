/*
 * Joins the positions of a document with the grid, the side area and the phone list, and passes
 * their edits to the actions of usePositions. Rows come from the draft where there is one,
 * otherwise from the stored document, and flow back through the draft after each action. Busy
 * rows, refusals and totals are derived from that same state, so grid and form agree. The
 * selection lives in the table: selecting exactly one row is what fills the form. With
 * allowedColumns the same editor becomes the plain table of the paper tab.
 */
import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { CustomFieldsProvider } from '../../data/customFields.tsx'
import { useCustomFieldsContext } from '../../data/customFieldsContext.ts'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import type { AnyRecord } from '../../data/request.ts'
import { formatNumber, getCurrencySymbol } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { remToPx, useIsScreenFrom } from '../../lib/dom.ts'
import { useFieldOfTab } from '../../masks/frame/MaskTabContext.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { CellProps, Column } from '../../tables/columns.ts'
import { TableContext } from '../../tables/grid/useTable.tsx'
import { useTableBorders } from '../../tables/view/TableSettingsOverlay.tsx'
import { namedAction } from '../../ui/buttons/actions.ts'
import { AddAboveIcon, AddBelowIcon } from '../../ui/look/icons.tsx'
import { ArticleList } from '../articles/ArticleList.tsx'
import { useDocumentContext, useDraftValue } from '../document/DraftContext.tsx'
import { refusalText, rowsFieldOf } from '../document/saving.ts'
import { EditableGrid } from '../grid/EditableGrid.tsx'
import { AddPosition } from './AddPosition.tsx'
import { PhonePositions } from './PhonePositions.tsx'
import { PositionArea } from './PositionArea.tsx'
import { PositionsContext } from './PositionsContext.ts'
import { PositionsToolbar } from './PositionsToolbar.tsx'
import { positionColumns } from './positionColumns.ts'
import { hasDiscount, isPlaceholder } from './positionKinds.ts'
import {
  calculatePositionTotals,
  canMove,
  type Position,
  relationOf,
  uncertainRows,
  wholesOf,
  withWholes,
} from './positionRows.ts'
import { positionRules } from './positionRules.tsx'
import css from './positions.module.css'
import { usePositionLayout } from './usePositionLayout.ts'
import { usePositions } from './usePositions.ts'

interface Props {
  disabled?: boolean
  /**
   * Set on the paper tab: only these columns are shown, without toolbar and side area. The discount is left out if no
   * position has one.
   */
  allowedColumns?: readonly string[]
}

/** The editable positions of a document, which the server calculates. */
export const PositionsEditor = withMaskLock((props: Props) => {
  // The key below changes when a draft appears or goes, so Editor mounts anew and its local state,
  // such as the selection, does not carry over between stored and draft rows.
  const { draft } = useDocumentContext()
  return (
    <CustomFieldsProvider entity="position">
      <Editor key={draft ? 'draft' : 'stored'} {...props} />
    </CustomFieldsProvider>
  )
})

function Editor({ disabled: isLocked = false, allowedColumns }: Props) {
  const t = useT()
  const { data } = useMask()
  const { kind: entity, draft } = useDocumentContext()
  // Memoized because withKeys builds new objects, and the memos below would otherwise run again on
  // each render.
  const stored = useMemo(() => withKeys(data?.positionList), [data?.positionList])
  const all = (useDraftValue(({ rows }) => rows) as readonly Position[] | undefined) ?? stored
  const head = useDraftValue(({ head }) => head) ?? data ?? {}
  const busy = useDraftValue(({ busy }) => busy)
  const refusals = useDraftValue(({ refusals }) => refusals)
  // Without a draft there is nothing to write edits to, so the positions are read-only even if the
  // caller does not lock them.
  const disabled = isLocked || !draft
  const { table, rows, selected, opened, open, isAdding, actions } = usePositions(draft, all, entity, disabled)
  const isPaper = !!allowedColumns
  const isWide = useIsScreenFrom('md')

  const currencyName = head.currency?.name as string | undefined
  const layout = useColumns(entity, all.some(hasDiscount), currencyName, allowedColumns)
  const borders = useTableBorders('ERP').value
  const isSingle = useSetting(SettingsCatalogue.erpRowSize()).value === 'SINGLE'
  // A delivery note has no currency, and this undefined is what hides the price fields and the
  // total in the form. Other documents without a currency name fall back to EUR.
  const currency = useMemo(
    () => (entity === 'deliveryNote' ? undefined : { sign: getCurrencySymbol(currencyName ?? 'EUR') }),
    [entity, currencyName],
  )
  // An inbound delivery note is summed here from all its positions, including those the grid does
  // not show. Other documents with prices take the value in their head, and a missing one counts
  // as 0.
  const total =
    entity === 'deliveryNote'
      ? undefined
      : entity === 'inboundDeliveryNote'
        ? calculatePositionTotals(all)
        : Number(head.value ?? 0)

  // The test is for undefined, not for a falsy total, so a document worth 0 still gets its footer.
  const sum = total !== undefined && (
    <>
      {formatNumber(total)}
      <i className={css.unit}>{currency?.sign}</i>
    </>
  )

  useFieldOfTab(rowsFieldOf(entity))
  // Gives undefined for a row without a refusal, which grid, phone list and form all take as no
  // problem.
  const problemOf = (row: string) => {
    const refusal = refusals?.get(row)
    return refusal && refusalText(refusal, entity)
  }
  const uncertain = useMemo(() => uncertainRows(rows, busy), [rows, busy])
  // Keeps the same object until actions or the lock change, so that readers of the context do not
  // render again with each keystroke.
  const bag = useMemo(() => ({ actions, disabled }), [actions, disabled])
  const wholes = useMemo(() => wholesOf(all), [all])
  // The index must be a place in rows, the rows on show, because the next visible row is part of
  // the answer. For the last one that neighbour is undefined.
  const relation = (row: Position, index: number) => relationOf(row, rows[index + 1], opened, wholes)
  // With none or several rows selected there is no position to edit, and the form closes.
  const position = selected.length === 1 ? selected[0] : undefined
  // Searches all positions, not just the visible rows, so the key is that of the true successor in
  // the document. With keys 10, 20 and 30, the row 20 gives 30, and the last row gives undefined.
  const after = (row: Position) => {
    const at = all.findIndex(({ key }) => key === row.key)
    return all[at + 1]?.key
  }
  // Built once and placed in either layout below. The handlers check the position again because
  // the selection can be empty. Only phones pass isNew, for the position whose cell is open; on
  // wide screens the grid opens that cell itself and the form must not take its focus.
  const area = !isPaper && (
    <PositionArea
      position={position}
      isAdding={isAdding}
      disabled={disabled}
      isBusy={!!position && uncertain.has(position.key)}
      problem={position && problemOf(position.key)}
      currency={currency}
      isNew={!isWide && !!open && open.row === position?.key}
      onEdit={(values) => position && actions.edit(position.key, values)}
      onLeave={actions.leave}
      onRemove={() => position && void actions.remove([position.key])}
      onClose={() => table.setSelectedRows([])}
    />
  )

  return (
    <PositionsContext value={bag}>
      <TableContext value={table}>
        {isWide ? (
          <div className={css.editor} data-fills>
            {!isPaper && <PositionsToolbar selected={selected} />}
            <div className={css.work}>
              <EditableGrid
                className={isPaper ? css.paper : css.grid}
                table={table}
                {...layout}
                rows={rows}
                rules={positionRules}
                disabled={disabled}
                open={open}
                onOpen={actions.openCell}
                onEdit={actions.edit}
                onAddRow={() => actions.addRow()}
                onType={() => actions.addRow()}
                relation={relation}
                onToggle={table.toggleRowExpanded}
                busy={uncertain}
                problemOf={problemOf}
                canMove={(row, target) => canMove(all, row as Position, target as Position, opened)}
                onMove={actions.move}
                onDropRecord={(record) =>
                  record.__typename === 'Artikel'
                    ? void actions.addArticle(record)
                    : actions.add(record.name ? 'TITEL' : 'TEXTZEILE', record.name)
                }
                rowMenu={(row) => [
                  ...(relation(row, rows.indexOf(row))
                    ? []
                    : [
                        {
                          title: t('ERP.ADD_POSITION_BEFORE'),
                          IconComponent: AddAboveIcon,
                          // addRow places the new row before the given key. Both entries are
                          // missing for a row that has a relation to others, so that nothing is
                          // inserted from there.
                          onClick: () => actions.addRow(row.key),
                        },
                        {
                          title: t('ERP.ADD_POSITION_AFTER'),
                          IconComponent: AddBelowIcon,
                          // Adding after a row means adding before its successor. For the last row
                          // the key is undefined, which equals addRow without a key.
                          onClick: () => actions.addRow(after(row)),
                        },
                      ]),
                  namedAction('remove', { onClick: () => void actions.remove([row.key]) }, t),
                ]}
                footer={
                  (sum || isPaper) && {
                    longtext: isPaper && !disabled && all.length > 0 && <AddPosition />,
                    totalPriceNet: sum,
                  }
                }
                singleLine={isSingle && !isPaper}
                lines={isPaper ? noLines : borders}
                arrangeable={!isPaper}
                fitContentHeight={isPaper}
              />
              {area}
            </div>
            {!isPaper && (
              <ArticleList
                disabled={disabled}
                onAdd={(article) => void actions.addArticle(article)}
                onAddTitle={(text) => actions.add('TITEL', text)}
              />
            )}
          </div>
        ) : (
          <>
            <PhonePositions
              positions={rows.filter((row) => !isPlaceholder(row))}
              relation={relation}
              currency={currency}
              total={total}
              busy={uncertain}
              problemOf={problemOf}
              onToggle={table.toggleRowExpanded}
              onOpen={(row) => table.setSelectedRows([row])}
            />
            {area}
          </>
        )}
      </TableContext>
    </PositionsContext>
  )
}

const noLines = { horizontal: false, vertical: false }

/**
 * The key is the id as a text, so id 17 becomes "17" and matches the row keys used for selection,
 * edits and refusals. A missing list gives no positions.
 */
const withKeys = (positions: AnyRecord[] = []): Position[] =>
  withWholes(positions).map((position) => ({ ...position, key: String(position.id) }))

/** The columns as the user has arranged them. On the paper tab they are the same for all users. */
function useColumns(
  entity: Parameters<typeof usePositionLayout>[0],
  hasDiscounts: boolean,
  currency?: string,
  allowed?: readonly string[],
) {
  const t = useT()
  const { customFields } = useCustomFieldsContext()
  const { isInaccessible } = useInaccessibleFields()
  const columns = useMemo(
    () => positionColumns({ t, entity, currency, customFields }).filter(({ id }) => !isInaccessible('position', id)),
    [t, entity, currency, customFields, isInaccessible],
  )
  // Called on the paper tab too, although its result is not used there, because hooks must run on
  // each render.
  const layout = usePositionLayout(entity, columns)
  const onPaper = useMemo(() => {
    // Stays undefined without allowed columns, which makes the return below choose the user's
    // layout.
    const shown = allowed?.filter((id) => id !== 'discount' || hasDiscounts)
    // The order follows the allowed ids, not the columns. An id without a column, for example one
    // the user has no access to, gives an empty list that flatMap drops.
    return shown?.flatMap((id) => columns.find((column) => column.id === id) ?? []).map(asPrinted)
  }, [columns, allowed, hasDiscounts])
  return onPaper ? { columns: onPaper } : layout
}

/**
 * Returns copies, since the column objects are memoized and shared with the user's own layout.
 */
function asPrinted(column: Column): Column {
  if (column.id === 'totalPriceNet') return { ...column, cell: PrintedTotal, alignment: 'right' }
  // The description takes the width that the others leave on the sheet.
  return column.names ? { ...column, width: remToPx(15) } : column
}

/**
 * A text in insteadOfTotalPrice wins over the number, even if there is a total. A total of 0 or
 * none leaves the cell empty.
 */
function PrintedTotal({ value, row }: CellProps) {
  const instead = row.original.insteadOfTotalPrice
  if (instead) return <span className={css.printed}>{instead}</span>
  return value ? formatNumber(value) : null
}
