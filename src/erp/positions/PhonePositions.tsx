import { ChevronDown, Scissors } from 'lucide-react'
import { createPortal } from 'react-dom'
import { formatNumber, MOST_DECIMALS } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskTabContext } from '../../masks/frame/MaskTabContext.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { Unreadable } from '../grid/unreadable.ts'
import { AddPosition } from './AddPosition.tsx'
import { usePositionsContext } from './PositionsContext.ts'
import css from './phone.module.css'
import { isPageBreak, isSum, isText } from './positionKinds.ts'
import type { Position } from './positionRows.ts'

const figure = (value: unknown, minimum?: number) =>
  value instanceof Unreadable ? value.text : formatNumber(value as number, { minimum, maximum: MOST_DECIMALS })

interface Props {
  positions: readonly Position[]
  relation: (position: Position, index: number) => string | undefined
  /** Undefined if the document has no prices. */
  currency?: { sign: string }
  total?: number
  /** Keys of the rows whose sums are being calculated. */
  busy: ReadonlySet<string>
  /** The server's reason for refusing a change of the row. */
  problemOf: (row: string) => string | undefined
  onToggle: (row: string) => void
  onOpen: (row: string) => void
}

/** The positions on phones: a read-only list in which a tap opens a position. */
export function PhonePositions({ positions, relation, currency, total, busy, problemOf, onToggle, onOpen }: Props) {
  const t = useT()
  const { disabled } = usePositionsContext()
  const { foot } = useDocumentContext()
  const isOpen = useMaskTabContext().value === 'positions'
  const money = (value: unknown) => currency && `${figure(value ?? 0)} ${currency.sign}`
  return (
    <div className={css.phone} data-fills>
      <ul className={css.list}>
        {positions.map((position, index) => {
          const { key, number, longtext, amount, unit, singlePriceNet, discount, insteadOfTotalPrice } = position
          const kind = relation(position, index)
          const isBusy = busy.has(key) || undefined
          const problem = problemOf(key)
          return (
            <li
              key={key}
              className={css.row}
              data-kind={isSum(position) ? 'sum' : position.positionKind === 'TITEL' ? 'title' : undefined}
              data-part={!!position.posId || undefined}
              data-relation={kind}
              data-problem={!!problem || undefined}
            >
              {(kind === 'open' || kind === 'closed') && (
                <button
                  type="button"
                  className={css.toggle}
                  aria-expanded={kind === 'open'}
                  aria-label={t('COMMON.SHOW_MORE')}
                  onClick={() => onToggle(key)}
                >
                  <ChevronDown size={16} />
                </button>
              )}
              <button type="button" className={css.position} onClick={() => onOpen(key)}>
                <span className={css.number}>{!isSum(position) && number}</span>
                {isPageBreak(position) ? (
                  <span className={css.break}>
                    <Scissors size={16} />
                    {t('COMMON.PAGE_BREAK')}
                  </span>
                ) : (
                  <span className={css.text}>{longtext}</span>
                )}
                {isText(position) || isPageBreak(position) ? (
                  isSum(position) && (
                    <span className={css.sum} data-busy={isBusy}>
                      {money(position.totalPriceNet)}
                    </span>
                  )
                ) : (
                  <>
                    <span className={css.figures}>
                      {`${figure(amount, 0)} ${unit ?? ''}`}
                      {!position.posId && currency && (
                        <>
                          {' × '}
                          <span data-struck={!!insteadOfTotalPrice || undefined}>{money(singlePriceNet)}</span>
                          {(discount > 0 || discount instanceof Unreadable) && ` − ${figure(discount, 0)} %`}
                        </>
                      )}
                    </span>
                    {!position.posId && (
                      <span className={css.sum} data-busy={isBusy}>
                        {insteadOfTotalPrice || money(position.totalPriceNet)}
                      </span>
                    )}
                  </>
                )}
                {problem && (
                  <span className={css.problem} role="alert">
                    {problem}
                  </span>
                )}
              </button>
            </li>
          )
        })}
      </ul>
      {isOpen &&
        foot &&
        createPortal(
          <>
            {!disabled && <AddPosition className={css.add} icon={<AddIcon size={20} />} />}
            {total !== undefined && (
              <span className={css.total} data-busy={busy.size > 0 || undefined}>
                <small>{t('COMMON.TOTAL')}</small>
                <b>{money(total)}</b>
              </span>
            )}
          </>,
          foot,
        )}
    </div>
  )
}
