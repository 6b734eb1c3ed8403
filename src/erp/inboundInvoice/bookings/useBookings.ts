import { useMemo, useRef, useState } from 'react'
import type { AnyRecord } from '../../../data/request.ts'
import { isEqual } from '../../../lib/equal.ts'
import { randomUuid } from '../../../lib/text.ts'
import { useLatest } from '../../../lib/useLatest.ts'
import { useMask } from '../../../masks/mask.tsx'
import { createTable } from '../../../tables/grid/table.ts'
import { useTableValue } from '../../../tables/grid/useTable.tsx'
import { useDraftContext, useDraftValue } from '../../document/DraftContext.tsx'
import type { DraftRow } from '../../document/draftChanges.ts'
import type { OpenCell } from '../../grid/EditableGrid.tsx'
import { placeAt } from '../../positions/positionRows.ts'

/**
 * The booking lines as the table shows them, with an empty row at the end. The first value typed into that row turns it
 * into a booking. It keeps its key, so the user can continue typing.
 */
export function useBookings(standardAccount: AnyRecord | undefined, disabled: boolean) {
  const { draft } = useDraftContext()
  const { data } = useMask()
  const stored = useMemo<readonly DraftRow[]>(
    () => (data?.buchungen ?? []).map((line: AnyRecord): DraftRow => ({ ...line, key: String(line.id) })),
    [data?.buchungen],
  )
  const bookings = useDraftValue(({ rows }) => rows) ?? stored
  const [table] = useState(() => createTable())
  const [open, setOpen] = useState<OpenCell>()
  const [newKey, setNewKey] = useState(() => randomUuid())
  const rows = useMemo(
    () =>
      disabled ? bookings : [...bookings, { key: newKey, konto: standardAccount, taxKey: standardAccount?.taxKey }],
    [bookings, newKey, standardAccount, disabled],
  )

  /**
   * The gross amounts that the user has typed, by booking. A new tax rate changes the net amount of these bookings, and
   * the gross amount of all others.
   */
  const typedGross = useRef(new Map<string, number>())
  const latest = useLatest({ bookings, newKey, standardAccount })
  const actions = useMemo(() => {
    const edit = (row: string, values: AnyRecord) => {
      const { newKey, standardAccount } = latest.current
      // Two choices can arrive before the next render, and the first one has already added the row.
      const shown = (draft?.rows ?? latest.current.bookings).find(({ key }) => key === row)
      const changed = Object.entries(values).filter(
        ([field, value]) => !isEqual(value, shown?.[field] ?? emptyOf(value)),
      )
      if (!changed.length || !(shown || row === newKey)) return
      const change: AnyRecord = Object.fromEntries(changed)
      if ('valueNet' in change) typedGross.current.delete(row)
      if (typeof change.proportionDM === 'number') typedGross.current.set(row, change.proportionDM)
      else if (TAX_FIELDS.some((field) => field in change) && typedGross.current.has(row))
        change.proportionDM = typedGross.current.get(row)
      const isNew = !shown
      if (isNew) {
        draft?.change({ kind: 'add', row, values: {} })
        setNewKey(randomUuid())
      }
      // The server adds the line without an account, so the proposed one is sent with the first value.
      const first = isNew && { konto: standardAccount ?? null }
      draft?.change({ kind: 'edit', row, values: { ...first, ...change } })
    }
    const openCell = (cell: OpenCell | undefined) => {
      draft?.leaveRow()
      if (cell) table.setSelectedRows([cell.row])
      setOpen(cell)
    }
    return {
      edit,
      /** Sends the choice at once. It can arrive late, so it does not touch the focus: the user may be in another cell. */
      choose: (row: string, column: string, record: AnyRecord | null) => {
        edit(row, { [column]: record })
        draft?.leaveRow()
      },
      leave: () => draft?.leaveRow(),
      open: openCell,
      move: (row: string, target: string) => {
        draft?.change({ kind: 'move', row, before: placeAt(latest.current.bookings, row, target, {}) })
      },
      remove: (rows: readonly string[]) => {
        setOpen(undefined)
        table.setSelectedRows([])
        draft?.change({ kind: 'remove', rows })
      },
    }
  }, [draft, table, latest])
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  const selected = useMemo(() => bookings.filter(({ key }) => selectedRowIds[key]), [bookings, selectedRowIds])
  return { table, bookings, rows, newKey, selected, open, actions }
}
export type BookingActions = ReturnType<typeof useBookings>['actions']

/** The fields that determine the tax rate. */
const TAX_FIELDS = ['konto', 'taxKey', 'vat']

/** The value of a cleared cell. It counts as equal to a missing value, so that clearing an empty cell is no change. */
const emptyOf = (value: unknown) => (typeof value === 'number' ? 0 : typeof value === 'string' ? '' : null)
