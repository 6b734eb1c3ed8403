/*
 * Shows the fields of one position as a form and reports changes without keeping any state of its
 * own. Each keystroke goes to onEdit, and the new value returns through the position prop; leaving
 * a field calls onLeave. The kind of position decides which blocks appear, while the kind of
 * document and the currency decide which price fields do. On narrow screens the same form also
 * names the document in its head and, after a refused change, can offer the article search again.
 */
import { formatNumber } from '../../i18n/numbers.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { MaskBanner } from '../../masks/frame/MaskBanner.tsx'
import { useMask } from '../../masks/mask.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import field from '../../ui/fields/field.module.css'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { ArrowBackIcon, CloseIcon, SearchIcon } from '../../ui/look/icons.tsx'
import { isTakenApart } from '../articles/bom.ts'
import { useReadOnlyReason } from '../document/DocumentFrame.tsx'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { positionFields } from '../document/documentShapes.ts'
import { documentTitle } from '../document/documentTitle.ts'
import { AddPosition } from './AddPosition.tsx'
import { PositionCustomFields } from './PositionCustomFields.tsx'
import { PositionNumber } from './PositionNumber.tsx'
import { canEdit, isText, unitOf } from './positionKinds.ts'
import type { Position } from './positionRows.ts'
import css from './positions.module.css'

interface Props {
  position: Position
  disabled: boolean
  /** The server is calculating the total. */
  isBusy: boolean
  /** The server's reason for refusing a change. */
  problem: string | undefined
  /** Set for a position that was just added: what it lacks gets the focus, the amount or the text. */
  isNew?: boolean
  /** Undefined if the document has no prices. */
  currency?: { sign: string }
  /** Called on every keystroke. */
  onEdit: (values: Record<string, unknown>) => void
  /** Called when the user leaves a field. */
  onLeave: () => void
  onRemove: () => void
  /**
   * The caller decides what closing means: beside the grid PositionArea hides the area and keeps
   * the selection, on a phone the selection is cleared.
   */
  onClose: () => void
}

/** The form of one position, beside the grid or on a screen of its own. */
export function PositionEditMask({
  position,
  disabled,
  isBusy,
  problem,
  isNew,
  currency,
  onEdit,
  onLeave,
  onRemove,
  onClose,
}: Props) {
  const t = useT()
  const { kind } = useDocumentContext()
  const { data } = useMask()
  // PositionArea switches from full screen to side area at the same width, so both must keep the
  // same breakpoint.
  const isWide = useIsScreenFrom('md')
  const size = isWide ? undefined : 'large'
  // A field is locked either with the whole form or because canEdit refuses it for this position,
  // so a single position can have open and locked fields side by side.
  const isLocked = (field: string) => disabled || !canEdit(position, field)

  // The field name serves three times: as the end of the text key, as the property read and as the
  // property reported to onEdit. Amount and discount have no minimum of decimals, so 3 can stay 3,
  // while prices show at least two. A unit is passed in only where it is fixed, such as the
  // currency sign or the percent sign.
  const number = (field: string, unit?: string) => (
    <PositionNumber
      label={t(`FIELDS.${field}` as TextKey)}
      value={position[field]}
      unit={unit}
      typedUnit={unitOf(position, field, currency?.sign)}
      minimumFractionDigits={field === 'amount' || field === 'discount' ? 0 : 2}
      autoFocus={isNew && field === 'amount'}
      disabled={isLocked(field)}
      onEdit={(value) => onEdit({ [field]: value })}
      onBlur={onLeave}
    />
  )
  // A missing value becomes an empty text, because React would treat an input with an undefined
  // value as uncontrolled and could leave the previous position's text in it.
  const text = (field: string) => (
    <LabeledInput
      label={t(`FIELDS.${field}` as TextKey)}
      value={position[field] ?? ''}
      selectOnFocus
      disabled={isLocked(field)}
      onChange={(event) => onEdit({ [field]: event.currentTarget.value })}
      onBlur={onLeave}
    />
  )
  // Looks at the kind of the position, not at the kind of the document that is read from the
  // context above. It governs the figures, the custom fields and, with further conditions, the
  // total.
  const isCalculated = calculatedKinds.includes(position.positionKind)
  // No total is shown without a currency, for a position with a posId, or for one that is taken
  // apart. As the currency is part of this condition, the footer can read its sign without another
  // check.
  const hasTotal = isCalculated && currency && !position.posId && !isTakenApart(position.bomStyle)
  // The head calls the hook useReadOnlyReason within this JSX, so no return may be placed above it
  // and the remove button may not become conditional.
  return (
    <section className={css.mask} aria-label={t('COMMON.POSITION')}>
      <header className={css.maskHead}>
        <IconButtonWithTooltip
          quiet
          size={size}
          icon={isWide ? <CloseIcon size={20} /> : <ArrowBackIcon size={20} />}
          tooltip={t('ALERTS.CLOSE')}
          onClick={onClose}
        />
        <h2>
          {!isWide && <small>{documentTitle(kind, data)}</small>}
          {t('COMMON.POSITION')}
        </h2>
        <RemoveButton quiet size={size} disabled={disabled} disableReason={useReadOnlyReason()} onClick={onRemove} />
      </header>
      {problem && <MaskBanner text={problem} />}
      <div className={css.maskBody}>
        {!isWide && position.searchText && problem && (
          <div className={`${field.box} ${css.again}`}>
            <AddPosition position={position} />
            <SearchIcon />
          </div>
        )}
        {isCalculated && (
          <div className={`${css.fields} ${css.figures}`}>
            {number('amount')}
            {text('unit')}
            {currency && (
              <>
                {number('singlePriceNet', currency.sign)}
                {number('discount', '%')}
                {'insteadOfTotalPrice' in positionFields[kind] && (
                  <div className={css.wide}>{text('insteadOfTotalPrice')}</div>
                )}
              </>
            )}
          </div>
        )}
        <CollapsibleSection title={t('COMMON.DESCRIPTION')} defaultOpen>
          <LabeledInput
            label={t('FIELDS.longtext')}
            multiline
            minRows={8}
            value={position.longtext ?? ''}
            autoFocus={isNew && isText(position) && !position.longtext}
            disabled={isLocked('longtext')}
            onChange={(event) => onEdit({ longtext: event.currentTarget.value })}
            onBlur={onLeave}
          />
        </CollapsibleSection>
        {isCalculated && (
          <PositionCustomFields position={position} disabled={disabled} onEdit={onEdit} onLeave={onLeave} />
        )}
      </div>
      {hasTotal && (
        <footer className={css.maskFoot} data-busy={isBusy || undefined}>
          <small>{t('FIELDS.totalPriceNet')}</small>
          <b>
            {formatNumber(position.totalPriceNet ?? 0)} {currency.sign}
          </b>
        </footer>
      )}
    </section>
  )
}

/**
 * A position of a kind not listed here keeps the description as its only input, without amount,
 * price or custom fields.
 */
const calculatedKinds = ['STANDARD', 'STUECKLISTE', 'TEXTZEILE']
