import { DateTime } from 'luxon'
import { useEffect, useMemo, useState } from 'react'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { numberToEdit, parseTypedNumber } from '../../i18n/numbers.ts'
import { t } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { randomUuid } from '../../lib/text.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { EntityType } from '../../model/index.ts'
import { useFindArticle } from '../../pickers/PositionKindPicker.tsx'
import { createTable } from '../../tables/grid/table.ts'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { entryOf as articleEntryOf, articlePositionFields } from '../articles/bom.ts'
import { useArticleEntry } from '../articles/useArticleEntry.ts'
import type { Draft } from '../document/draft.ts'
import { NotSent } from '../document/draftChanges.ts'
import type { OpenCell } from '../grid/EditableGrid.tsx'
import { Unreadable } from '../grid/unreadable.ts'
import { reportTexts } from '../report/reportTexts.ts'
import { isPageBreak, isPlaceholder } from './positionKinds.ts'
import { type Position, placeAt, placeholder, shownRows, toRemove, withRefused } from './positionRows.ts'

/** The visible positions of a document and the actions on them. */
export function usePositions(draft: Draft | undefined, all: readonly Position[], entity: EntityType, isRead: boolean) {
  const [table] = useState(() => createTable())
  const expanded = useTableValue(({ state }) => state.expanded, table)
  const refusals = draft?.refusals
  const opened = useMemo(
    () => (refusals?.size ? withRefused(expanded, all, refusals) : expanded),
    [expanded, all, refusals],
  )
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  /** The placeholder is shown as long as it is open, above the row `before`. */
  const [open, setOpen] = useState<OpenCell & { before?: string }>()
  const isAdding = open?.row === placeholder.key
  const before = isAdding ? open.before : undefined
  const rows = useMemo(() => {
    const shown = shownRows(all, opened)
    // An empty document begins with the placeholder, which asks for the first position.
    if (isRead || (!isAdding && shown.length)) return shown
    const at = shown.findIndex(({ key }) => key === before)
    return shown.toSpliced(at < 0 ? shown.length : at, 0, placeholder)
  }, [all, opened, isAdding, before, isRead])

  // On phones, the form of an open row closes when the row is no longer selected.
  const entered = open && selectedRowIds[open.row] ? open.row : undefined
  // Sends what the user has typed into a row when they leave it in any way, even by the Back button.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after a change of the selection
  useEffect(() => draft?.enterRow(entered), [draft, entered, selectedRowIds])

  const isPhone = !useIsScreenFrom('md')
  const findArticle = useFindArticle(articleFields)
  const latest = useLatest({ all, opened, open, before, isPhone, findArticle })
  const confirmDelete = useConfirmDelete()
  const entryOf = useArticleEntry(entity)
  const actions = useMemo(() => {
    /** Opens a cell. Only one row is open at a time. */
    const openCell = (cell: typeof open) => {
      if (cell) table.setSelectedRows([cell.row])
      setOpen(cell)
    }
    const edit = (row: string, values: Record<string, unknown>) => {
      const shown = latest.current.all.find(({ key }) => key === row)
      const changed = Object.entries({
        ...amountInUnit(shown?.amount, values.unit),
        ...values,
        ...wrongDiscount(values),
      })
        .map(([field, value]) => [field, toStored(value)] as const)
        .filter(([field, value]) => !isEqual(value, shown?.[field]))
      if (shown && changed.length) draft?.change({ kind: 'edit', row, values: Object.fromEntries(changed) })
    }
    const add = (
      values: AnyRecord,
      before: string | undefined,
      row: string = randomUuid(),
      find?: () => Promise<AnyRecord>,
    ) => {
      draft?.change({ kind: 'add', row, before, values, find })
      // An article only lacks its amount, so that cell gets the focus.
      const column = 'amount' in values ? 'amount' : undefined
      const isOpened = !isPageBreak(values)
      openCell(isOpened ? { row, column } : undefined)
      // On phones, the form of a selected row covers the list.
      if (!isOpened) table.setSelectedRows(latest.current.isPhone ? [] : [row])
    }
    /** The values that complete a new position when its article is found. */
    const complete = async (find: () => AnyRecord | Promise<AnyRecord>, row: string) => {
      const article = await find()
      const asks = ['ask', 'refused'].includes(articleEntryOf(article, entity, null))
      // At a desk, the question about the style must not receive the keys that the user is still typing.
      if (draft && asks && !latest.current.isPhone) await untilDone(draft)
      // Asks nothing about a position that the user has removed, or whose form they have closed.
      if (!draft?.rows.some(({ key }) => key === row) || draft.isClosed) throw new NotSent()
      const entry = await entryOf(article)
      if (entry) return { ...entry, ...valuesOf(article) }
      // The user may already be typing in another row, which stays open.
      if (latest.current.open?.row === row) openCell(undefined)
      draft.change({ kind: 'remove', rows: [row] })
      throw new NotSent()
    }
    /** Adds a position that the user can fill in before its article is complete. */
    const addFirst = async (values: AnyRecord, find: () => AnyRecord | Promise<AnyRecord>, row = randomUuid()) => {
      const { before } = latest.current
      // Waits until the picker has returned the focus to its button, because the new row takes it afterwards.
      await Promise.resolve()
      add({ positionKind: 'STANDARD', isFilledInFirst: true, ...values }, before, row, () => complete(find, row))
    }
    return {
      openCell,
      edit,
      leave: () => draft?.leaveRow(),
      /** Removes the placeholder if the user chooses nothing. */
      giveUp: () => {
        if (table.state.selectedRowIds[placeholder.key]) table.setSelectedRows([])
        setOpen((cell) => (cell?.row === placeholder.key ? undefined : cell))
      },
      /** Adds the placeholder, in which the user chooses the content. */
      addRow: (before?: string) => openCell({ row: placeholder.key, column: 'longtext', before }),
      add: (positionKind: ErpPositionsArt, text: string | undefined = draft && nameOfSum(positionKind, draft.head)) =>
        add({ positionKind, defaultText: text, longtext: text ?? '' }, latest.current.before),
      /** `row` is a position whose article was not found. */
      addArticle: async (article: AnyRecord, row?: string) => {
        // At a desk, users type the amount at once.
        if (!latest.current.isPhone) return addFirst(valuesOf(article), () => article, row)
        const { before } = latest.current
        const entry = await entryOf(article)
        if (entry) add({ ...entry, ...valuesOf(article), isFilledInFirst: !!row }, before, row)
      },
      addSearch: (searchText: string, row?: string) =>
        addFirst(
          { searchText, longtext: searchText, amount: 1 },
          () => answerOf(latest.current.findArticle(searchText)),
          row,
        ),
      move: (row: string, target: string) => {
        const { all, opened } = latest.current
        draft?.change({ kind: 'move', row, before: placeAt(all, row, target, opened) })
      },
      remove: async (keys: readonly string[]) => {
        if (keys.includes(placeholder.key)) openCell(undefined)
        const { rows, isMany } = toRemove(latest.current.all, keys)
        if (!rows.length) return
        const question = { title: t('ERP.BOM.DELETE.TITLE'), description: t('ERP.BOM.DELETE.ALERT') }
        if (isMany && !(await confirmDelete(question))) return
        openCell(undefined)
        table.setSelectedRows([])
        draft?.change({ kind: 'remove', rows })
      },
    }
  }, [draft, table, latest, entity, confirmDelete, entryOf])
  // The parts of a closed bill of materials are out of sight, so they do not count.
  const selected = useMemo(
    () => rows.filter((row) => !isPlaceholder(row) && selectedRowIds[row.key]),
    [rows, selectedRowIds],
  )
  return { table, rows, selected, opened, open, isAdding, actions }
}
export type PositionActions = ReturnType<typeof usePositions>['actions']

/** In ms: after this time without a key, the user has stopped typing. */
const PAUSE = 600

/** Resolves when the user is in no row and has stopped typing. */
async function untilDone(draft: Draft) {
  do {
    await draft.until(() => !draft.isInRow)
    await pauseInTyping()
  } while (draft.isInRow)
}

const pauseInTyping = () =>
  new Promise<void>((resolve) => {
    const end = () => {
      document.removeEventListener('keydown', wait, true)
      resolve()
    }
    let pause = setTimeout(end, PAUSE)
    const wait = () => {
      clearTimeout(pause)
      pause = setTimeout(end, PAUSE)
    }
    document.addEventListener('keydown', wait, true)
  })

/** In ms: the search for an article is given up after this time, because other changes of the document wait for it. */
const PATIENCE = 20_000

/** The article that was found. Otherwise rejects with the reason that its position shows. */
async function answerOf(search: Promise<AnyRecord | null | undefined>) {
  const unanswered = new Promise<never>((_, reject) =>
    setTimeout(() => reject(new NotSent(t('LISTS_PAGES.FAILED'))), PATIENCE),
  )
  const article = await Promise.race([search, unanswered])
  if (!article) throw new NotSent(t('PICKER.NO_RESULTS_FOUND'))
  return article
}

/** The fields of an article that its position needs. */
export const articleFields = { unit: { id: null, name: null }, ...articlePositionFields }

/** What a position shows of its article until the server answers. */
const valuesOf = ({ id = 0, name, number, unit }: AnyRecord) => ({
  searchText: undefined,
  articleId: id,
  // An article without a record becomes a position with its name.
  ...(!id && { defaultText: name }),
  longtext: name,
  articleNumber: number,
  amount: 1,
  unit: unit?.name,
})

/** A new sum is named in the language of the document. */
function nameOfSum(positionKind: ErpPositionsArt, head: AnyRecord) {
  if (positionKind === 'ZWISCHENSUMME') return reportTexts(head)('subtotal')
  if (positionKind === 'TITELSUMME') return reportTexts(head)('titleTotal')
}

/**
 * Reads an amount such as "2 days" again after a change of the unit: it is an error in a row with hours, but not in one
 * with days.
 */
function amountInUnit(amount: unknown, unit: unknown) {
  const read =
    amount instanceof Unreadable && typeof unit === 'string' && parseTypedNumber(amount.text, undefined, unit)
  return read ? { amount: read } : undefined
}

/** A discount above 100 % would make the price negative. */
const wrongDiscount = ({ discount }: AnyRecord) =>
  discount > 100 ? { discount: new Unreadable(numberToEdit(discount)) } : undefined

/** Dates are stored as ISO texts; an invalid or empty date becomes null. */
const toStored = (value: unknown) => (DateTime.isDateTime(value) ? value.toISO() : value)
