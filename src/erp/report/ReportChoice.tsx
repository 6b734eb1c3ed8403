import { Star } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import css from './report.module.css'

interface Choice {
  id: string | number
  name: string
  isStandard?: boolean | null
}

interface Props<Item extends Choice> {
  label: string
  items: readonly Item[]
  value: string | number | undefined
  /** Without it a choice is required. */
  onClear?: () => void
  onChange: (item: Item) => void
  error?: string
}

/** A field that offers a short list, such as the reports or the signers. */
export function ReportChoice<Item extends Choice>({ label, items, value, onClear, onChange, error }: Props<Item>) {
  const chosen = items.find(({ id }) => id === value)
  return (
    <PickerPopover
      picker={
        <FixedDataPicker
          layout="auto"
          maxItems={8}
          dataSet={items}
          value={chosen}
          clearable={!!onClear}
          onChange={(item: Item | null) => (item ? onChange(item) : onClear?.())}
          renderItemContent={({ name, isStandard }) => (
            <>
              <span title={name}>{name}</span>
              {isStandard && <StandardMark />}
            </>
          )}
        />
      }
    >
      {({ ref, onClick }) => (
        <PickerTargetButton
          ref={ref}
          label={label}
          value={chosen?.name}
          error={error}
          onClick={onClick}
          onClear={onClear}
        />
      )}
    </PickerPopover>
  )
}

/** Marks the report that is used by default. */
export function StandardMark() {
  const t = useT()
  return (
    <span role="img" aria-label={t('COMMON.DEFAULT')} className={css.standard}>
      <Star size={16} fill="currentColor" aria-hidden />
    </span>
  )
}
