import { useMemo } from 'react'
import type { AnyRecord } from '../data/request.ts'
import { formatDateTime } from '../i18n/dates.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { ContactPickerField } from '../masks/fields/ContactPickerField.tsx'
import { MaskOverlayTable } from '../masks/frame/MaskOverlayTable.tsx'
import { InfoCard } from '../masks/preview/InfoCards.tsx'
import type { Column, ListCard, TableRecord } from '../tables/columns.ts'
import { cardColumns } from '../tables/listColumns.ts'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import css from './previews.module.css'

/** The contact field. Without a company it is empty but keeps its place, so that fields do not move between records. */
export function ContactCard() {
  const t = useT()
  const hint = <InfoCard label="COMMON.CONTACT" hint={t('COMMON.CONTACT_PROJECT_TOOLTIP')} />
  return <ContactPickerField name="contact" fallback={hint} />
}

/** A user's avatar and name. */
export const personText = (user: AnyRecord | null | undefined) =>
  user?.displayName && (
    <span className={css.person}>
      <UserAvatar userId={user.id} size="m" />
      <span title={user.displayName}>{user.displayName}</span>
    </span>
  )

export const dayText = (date: string | null | undefined) => date && formatDateTime(date, 'DATE_SIMPLE_2YEAR')

export const person = { id: null, displayName: null } as const

interface PreviewTableProps {
  columns: readonly Column[]
  /** The places on the cards that phones show in place of the columns. */
  card?: ListCard
  rows: readonly AnyRecord[]
  /** The field that rows are sorted by. */
  order: string
  /** Whether a row is a heading. */
  isHead?: (row: AnyRecord) => boolean
  /** Called with the id of a clicked row. */
  onOpen?: (id: number) => void
}

/** A read-only table with the lines of a record. */
export function PreviewTable({ columns, card, rows, order, isHead, onOpen }: PreviewTableProps) {
  const data = useMemo(() => rows.toSorted((a, b) => compare(a[order], b[order])) as TableRecord[], [rows, order])
  const isPhone = !useIsScreenFrom('md')
  const cards = useMemo(
    () => (card && isPhone ? { cardsView: true, cardConfig: card, columns: cardColumns(card, columns) } : undefined),
    [card, columns, isPhone],
  )
  if (!data.length) return null
  return (
    <div className={css.table}>
      <MaskOverlayTable
        mode="client"
        columns={columns}
        data={data}
        allItemsCount="rowsLength"
        selectableRows={false}
        reordableColumns
        prepareRowDisplayModifiers={(row) => ({ isBold: isHead?.(row) })}
        onRowClick={onOpen && ((_, { original }) => onOpen(original.id))}
        {...cards}
      />
    </div>
  )
}

/** Compares numbers or ISO dates. */
const compare = (a: number | string, b: number | string) => (a < b ? -1 : Number(a > b))
