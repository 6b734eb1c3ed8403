import { Plus } from 'lucide-react'
import { type CSSProperties, type ReactNode, useState } from 'react'
import { TenantLink } from '../core/tenant.tsx'
import { formatDateTime } from '../i18n/dates.ts'
import { formatNumber, getCurrencySymbol } from '../i18n/numbers.ts'
import { entityName, findText, useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { valueAt } from '../lib/paths.ts'
import { plainText } from '../lib/plainText.ts'
import type { EntityType } from '../model/index.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { typeAheadOfLink } from '../ui/screens/useTypedAhead.ts'
import { ComingLines } from '../ui/waiting/Coming.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'
import css from './CardWidget.module.css'
import { WidgetCard, type WidgetCardProps } from './WidgetCard.tsx'

export interface CardRecord {
  id: number | string
  [field: string]: unknown
}

export interface CardColumn {
  /** The path of the value in the record. */
  field: string
  /** The column takes the remaining width. */
  primary?: boolean
  type?: string
  /** The path of the currency of an amount. */
  currencyField?: string
  align?: 'left' | 'center' | 'right'
  isUpperCase?: boolean
  renderCell?: (value: unknown, record: CardRecord) => ReactNode
}

interface Props extends Omit<WidgetCardProps, 'href' | 'count' | 'children'> {
  entity: EntityType
  columns: readonly CardColumn[]
  items: readonly CardRecord[]
  maxRows: number
  totalCount: number
  /** A link to the whole list. */
  listHref?: string
  /** A link to the form of a new record; undefined if the user may not create one. */
  newHref?: string
  getItemHref: (record: CardRecord) => string
  isSelected?: (record: CardRecord) => boolean
  /** Without it, a click opens the record. */
  onItemClick?: (record: CardRecord) => void
  onItemDoubleClick?: (record: CardRecord) => void
  /** Finished records are struck through, inactive ones are grey. */
  rowState?: (record: CardRecord) => 'done' | 'inactive' | undefined
}

/** The first records of a list in a card. A phone shows only their number. */
export function CardWidget({
  entity,
  columns,
  items,
  maxRows,
  totalCount,
  failed,
  onTryAgain,
  listHref,
  newHref,
  getItemHref,
  isSelected,
  onItemClick,
  onItemDoubleClick,
  rowState,
  actions,
  collapsed,
  ...card
}: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const isOpen = isWide && !collapsed
  const [wasAnswered, setAnswered] = useState(!card.pending)
  if (!card.pending && !wasAnswered) setAnswered(true)
  const ordered = columns.toSorted((one, other) => rankOf(one) - rankOf(other))
  const isEmpty = !card.pending && !failed && !totalCount
  const style = {
    '--columns': ordered.map(({ primary }) => (primary ? 'minmax(0, 1fr)' : 'auto')).join(' '),
  } as CSSProperties
  return (
    <WidgetCard
      {...card}
      href={listHref}
      count={isOpen && totalCount <= 4 ? 0 : totalCount}
      failed={failed}
      onTryAgain={isOpen ? undefined : onTryAgain}
      collapsed={collapsed}
      actions={
        <>
          {isWide && newHref && (
            <IconButtonWithTooltip
              quiet
              icon={<Plus size={20} />}
              tooltip={t('COMMON.ADD', { name: entityName(entity) })}
              href={newHref}
              onClick={typeAheadOfLink}
            />
          )}
          {actions}
        </>
      }
    >
      {isOpen && failed && <FailedAlert text={t('LISTS_PAGES.FAILED')} onTryAgain={onTryAgain} />}
      {isOpen && isEmpty && <p className={css.note}>{t('LISTS_PAGES.NO_RESULTS.DEFAULT')}</p>}
      {isOpen && !failed && !isEmpty && !items.length && (
        <div className={css.coming}>
          <ComingLines count={wasAnswered ? 1 : Math.min(maxRows, 4)} />
        </div>
      )}
      {isOpen && !isEmpty && items.length > 0 && (
        <div className={css.rows} style={style}>
          {items.slice(0, maxRows).map((record) => (
            <TenantLink
              key={record.id}
              data-record={record.id}
              to={getItemHref(record)}
              aria-current={isSelected?.(record) || undefined}
              data-state={rowState?.(record)}
              onClick={(event) => {
                // With a modifier key, the link opens in another tab.
                if (!onItemClick || event.ctrlKey || event.metaKey || event.shiftKey) return
                event.preventDefault()
                onItemClick(record)
              }}
              onDoubleClick={() => onItemDoubleClick?.(record)}
            >
              {ordered.map((column) => (
                <Cell key={column.field} column={column} record={record} />
              ))}
            </TenantLink>
          ))}
        </div>
      )}
    </WidgetCard>
  )
}

/** The text is at the left, dates are at the right. */
const rankOf = ({ primary, type }: CardColumn) => (primary ? 0 : type === 'date' ? 2 : 1)

/** Ids and the numbers of records must not get thousands separators. */
function textOfValue(record: CardRecord, { type, field, currencyField }: CardColumn) {
  const value = valueAt(record, field)
  if (type === 'date') return formatDateTime(value as string, 'DATE_SIMPLE_2YEAR')
  const isAmount = type === 'number' && typeof value === 'number' && !/(^|\.|\w)(id|number)$/i.test(field)
  if (!isAmount) return `${plainText(value) ?? ''}`
  const currency = currencyField && valueAt(record, currencyField)
  return currency ? `${formatNumber(value)}\u00a0${getCurrencySymbol(String(currency))}` : formatNumber(value)
}

function Cell({ column, record }: { column: CardColumn; record: CardRecord }) {
  const t = useT()
  const { field, primary, align, isUpperCase, renderCell } = column
  const value = valueAt(record, field)
  const text = textOfValue(record, column) || (primary ? t('COMMON.NO_LABEL') : '')
  const explanation = primary ? text : (findText(`FIELDS.values.${field}.${value}`) ?? findText(`FIELDS.${field}`))
  return (
    <span
      title={explanation}
      data-primary={primary ? '' : undefined}
      data-align={align}
      data-upper={isUpperCase ? '' : undefined}
    >
      {renderCell ? renderCell(value, record) : text.split('\n', 1)[0]}
    </span>
  )
}
