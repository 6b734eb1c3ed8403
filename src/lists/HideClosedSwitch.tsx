import type { GridColumn } from '../tables/columns.ts'
import { useFilterSetter } from '../tables/filters/useFilterSetter.ts'
import { QuickFilterSection } from '../tables/view/QuickFilters.tsx'
import { LabeledCheckbox } from '../ui/fields/LabeledCheckbox.tsx'

/** Hides closed records, also on later visits. */
export function HideClosedSwitch({ column, label }: { column: GridColumn | undefined; label: string }) {
  const setValue = useFilterSetter(column)
  return (
    <QuickFilterSection>
      <LabeledCheckbox
        label={label}
        checked={column?.filterValue?.value === true}
        onChange={({ target }) => setValue(target.checked)}
      />
    </QuickFilterSection>
  )
}
