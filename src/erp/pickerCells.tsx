import {
  type ComponentProps,
  type CSSProperties,
  cloneElement,
  type ReactElement,
  useLayoutEffect,
  useRef,
} from 'react'
import type { AnyRecord, AnyShape, DataFilter } from '../data/request.ts'
import { LedgerAccountPicker } from '../pickers/LedgerAccountPicker.tsx'
import { PickerPopover } from '../pickers/PickerPopover.tsx'
import { RecordPicker } from '../pickers/RecordPicker.tsx'
import { openByTyping } from '../ui/fields/fieldEntry.ts'
import { useFieldSearch } from '../ui/fields/openSearch.ts'
import { Tooltip } from '../ui/layers/Tooltip.tsx'
import { ChevronDownIcon } from '../ui/look/icons.tsx'
import text from '../ui/look/text.module.css'
import css from './pickerCells.module.css'

/** A button in a table cell that looks like the cell's text and opens a picker. */
function PickerButton({
  hover,
  className = '',
  autoFocus,
  onKeyDown,
  children,
  ...button
}: ComponentProps<'button'> & { hover?: boolean }) {
  const [search, endSearch] = useFieldSearch({ label: button['aria-label'] })
  const content = useRef<HTMLSpanElement>(null)
  // The `autoFocus` attribute only works on mount, but the button exists before its row opens. If its picker opens at the
  // same time, the picker takes the focus afterwards.
  useLayoutEffect(() => {
    if (autoFocus) content.current?.closest('button')?.focus()
  }, [autoFocus])
  return (
    <button
      {...button}
      type="button"
      className={`${css.button} ${className}`}
      data-hover={hover || undefined}
      aria-invalid={!!search?.mistake || undefined}
      onKeyDown={(event) => {
        if (event.key === 'Delete' || event.key === 'Backspace') endSearch()
        onKeyDown?.(event)
      }}
    >
      <span ref={content} className={text.ellipsis}>
        {search ? [search.text, search.mistake].filter(Boolean).join(': ') : children}
      </span>
      {!button.disabled && <ChevronDownIcon size={16} />}
    </button>
  )
}

interface PickerCellProps {
  value: AnyRecord | null | undefined
  onChange: (record: AnyRecord | null) => void
  /** Called when the picker opens. The caller opens the row, so that Tab leads to the next cell. */
  onOpen?: () => void
  /** Replaces the default label of number and name. */
  label?: (value: AnyRecord | null | undefined) => string
  disabled?: boolean
  hover?: boolean
  autoFocus?: boolean
  tabIndex?: number
  className?: string
  style?: CSSProperties
  /** The name of an empty cell for screen readers. */
  'aria-label'?: string
}

interface AnyPickerCellProps extends PickerCellProps {
  /** Receives `value` and `onChange`. */
  picker: ReactElement<Pick<PickerCellProps, 'value' | 'onChange'>>
  /** Other ways to choose a record, shown below the picker. Receives `onChange`. */
  footer?: ReactElement<Pick<PickerCellProps, 'onChange'>>
  hint?: string
}

export function PickerCell({ picker, footer, hint, value, onChange, onOpen, label, ...button }: AnyPickerCellProps) {
  return (
    <PickerPopover
      picker={cloneElement(picker, { value, onChange })}
      footer={footer && cloneElement(footer, { onChange })}
      onOpen={onOpen}
    >
      {({ ref, onClick }) => (
        <Tooltip title={hint}>
          <PickerButton {...button} ref={ref} onClick={onClick} onKeyDown={(event) => openByTyping(event, onClick)}>
            {label ? label(value) : value && <NumberAndName {...value} />}
          </PickerButton>
        </Tooltip>
      )}
    </PickerPopover>
  )
}

const NumberAndName = ({ number, name }: AnyRecord) => (
  <>
    <span className={text.muted}>
      {number}
      {number && name && ' | '}
    </span>
    {name}
  </>
)

/** Filters ledger accounts by their kind, which is an index in the server's list of kinds. */
export const accountsOfKind = (...kinds: number[]): DataFilter => [
  { kind: { $in: kinds } },
  { disabled: { $eq: false } },
]
const expenseAccounts = accountsOfKind(1, 3, 4, 10)
export const revenueLedgerAccountFilter = accountsOfKind(3, 6)

interface LedgerAccountPickerCellProps extends PickerCellProps {
  /** Further fields of the account to load. */
  data?: AnyShape
  overridePrefilter?: DataFilter
  hideTooltip?: boolean
}

export const LedgerAccountPickerCell = ({
  data,
  overridePrefilter = expenseAccounts,
  hideTooltip,
  ...cell
}: LedgerAccountPickerCellProps) => (
  <PickerCell
    {...cell}
    hint={hideTooltip ? undefined : cell.value?.name}
    picker={<LedgerAccountPicker prefilter={overridePrefilter} data={data} />}
  />
)

export const CostCenterPickerCell = (cell: PickerCellProps) => (
  <PickerCell {...cell} hint={cell.value?.name} picker={<RecordPicker of="costCenter" />} />
)
