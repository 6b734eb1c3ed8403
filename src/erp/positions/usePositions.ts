import { DateTime } from 'luxon'
import { useEffect, useMemo, useState } from 'react'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { randomUuid } from '../../lib/text.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { EntityType } from '../../model/index.ts'
import { createTable } from '../../tables/grid/table.ts'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { isTakenApart } from '../articles/bom.ts'
import { useArticleEntry } from '../articles/useArticleEntry.ts'
import type { DraftCopy } from '../document/draftCopy.ts'
import type { OpenCell } from '../grid/EditableGrid.tsx'
import { reportTexts } from '../report/reportTexts.ts'
import { isPageBreak } from './positionKinds.ts'
import { type Position, placeAt, shownRows, toRemove } from './positionRows.ts'

/** The key of the placeholder for a new position. It is never sent to the server. */
export const NEW_ROW = 'new'
const newRow: Position = { key: NEW_ROW, positionKind: 'TEXTZEILE' }

/** The visible positions of a document and the actions on them. */
export function usePositions(
  draft: DraftCopy | undefined,
  all: readonly Position[],
  entity: EntityType,
  isRead: boolean,
) {
  const [table] = useState(() => createTable())
  const opened = useTableValue(({ state }) => state.expanded, table)
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const [open, setOpen] = useState<OpenCell>()
  const [added, setAdded] = useState<{ before?: string }>()
  const rows = useMemo(() => {
    const shown = shownRows(all, opened)
    // An empty document begins with the placeholder, which asks for the first position.
    if (isRead || (!added && shown.length)) return shown
    const at = shown.findIndex(({ key }) => key === added?.before)
    return shown.toSpliced(at < 0 ? shown.length : at, 0, newRow)
  }, [all, opened, added, isRead])

  // Sends what the user has typed into a row when they leave it in any way, even by the Back button.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of the selection
  useEffect(() => () => draft?.leaveRow(), [draft, selectedRowIds])

  const isPhone = !useIsScreenFrom('md')
  const latest = useLatest({ all, opened, open, added, isPhone })
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const entryOf = useArticleEntry(entity)
  const actions = useMemo(() => {
    /** Opens a cell. Only one row is open at a time; the previous one is sent. */
    const openCell = (cell: OpenCell | undefined) => {
      const { open } = latest.current
      if (open && open.row !== cell?.row) draft?.leaveRow()
      if (open?.row === NEW_ROW && cell?.row !== NEW_ROW) setAdded(undefined)
      if (cell) table.setSelectedRows([cell.row])
      setOpen(cell)
    }
    const edit = (row: string, values: Record<string, unknown>) => {
      const shown = latest.current.all.find(({ key }) => key === row)
      const changed = Object.entries(values)
        .map(([field, value]) => [field, toStored(value)] as const)
        .filter(([field, value]) => !isEqual(value, shown?.[field]))
      if (shown && changed.length) draft?.change({ kind: 'edit', row, values: Object.fromEntries(changed) })
    }
    const add = (values: AnyRecord, before: string | undefined) => {
      const row = randomUuid()
      draft?.change({ kind: 'add', row, before, values })
      setAdded(undefined)
      // An article only lacks its amount, so that cell gets the focus.
      const column = 'articleId' in values ? 'amount' : undefined
      const isOpened = !isPageBreak(values) && !isTakenApart(values.bomStyle)
      openCell(isOpened ? { row, column } : undefined)
      // On phones, the form of a selected row covers the list.
      if (!isOpened) table.setSelectedRows(latest.current.isPhone ? [] : [row])
    }
    return {
      openCell,
      edit,
      leave: () => draft?.leaveRow(),
      /** Removes the placeholder if the user chooses nothing. */
      giveUp: () => {
        setAdded(undefined)
        if (table.state.selectedRowIds[NEW_ROW]) table.setSelectedRows([])
        setOpen((cell) => (cell?.row === NEW_ROW ? undefined : cell))
      },
      /** Adds the placeholder, in which the user chooses the content. */
      addRow: (before?: string) => {
        setAdded({ before })
        openCell({ row: NEW_ROW, column: 'longtext' })
      },
      add: (positionKind: ErpPositionsArt, text: string | undefined = draft && nameOfSum(positionKind, draft.head)) =>
        add({ positionKind, defaultText: text, longtext: text ?? '' }, latest.current.added?.before),
      /** May first ask for the style of a bill of materials. */
      addArticle: async (article: AnyRecord) => {
        const { before } = latest.current.added ?? {}
        const entry = await entryOf(article)
        if (!entry) return
        const { id = 0, name, number, unit } = article
        const shown = { longtext: name, articleNumber: number, amount: 1, unit: unit?.name }
        // An article without a record becomes a position with its name.
        add({ ...entry, articleId: id, ...(!id && { defaultText: name }), ...shown }, before)
      },
      move: (row: string, target: string) => {
        const { all, opened } = latest.current
        draft?.change({ kind: 'move', row, before: placeAt(all, row, target, opened) })
      },
      remove: async (keys: readonly string[]) => {
        if (keys.includes(NEW_ROW)) setAdded(undefined)
        const { rows, isMany } = toRemove(latest.current.all, keys)
        if (!rows.length) return
        const question = { title: t('ERP.BOM.DELETE.TITLE'), description: t('ERP.BOM.DELETE.ALERT') }
        if (isMany && !(await confirmDelete(question))) return
        openCell(undefined)
        table.setSelectedRows([])
        draft?.change({ kind: 'remove', rows })
      },
    }
  }, [draft, table, latest, t, confirmDelete, entryOf])
  // The parts of a closed bill of materials are out of sight, so they do not count.
  const selected = useMemo(
    () => rows.filter(({ key }) => key !== NEW_ROW && selectedRowIds[key]),
    [rows, selectedRowIds],
  )
  return { table, rows, selected, opened, open, actions }
}
export type PositionActions = ReturnType<typeof usePositions>['actions']

/** A new sum is named in the language of the document. */
function nameOfSum(positionKind: ErpPositionsArt, head: AnyRecord) {
  if (positionKind === 'ZWISCHENSUMME') return reportTexts(head)('subtotal')
  if (positionKind === 'TITELSUMME') return reportTexts(head)('titleTotal')
}

/** Dates are stored as ISO texts; an invalid or empty date becomes null. */
const toStored = (value: unknown) => (DateTime.isDateTime(value) ? value.toISO() : value)
