import { LabeledCheckbox } from '../../ui/LabeledCheckbox.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import type { GridColumn } from '../grid/types.ts'
import { QuickFilterSection } from '../view/QuickFilters.tsx'
import { useFilterSetter } from './useFilterSetter.ts'

/** Leaves out closed records, today and on later visits. */
export function HideClosedSwitch({ column, label }: { column: GridColumn | undefined; label: string }) {
  const setValue = useFilterSetter(column)
  return (
    <QuickFilterSection>
      <TitledDivider title={label} />
      <LabeledCheckbox
        label={label}
        checked={column?.filterValue?.value === true}
        onChange={({ target }) => setValue(target.checked)}
      />
    </QuickFilterSection>
  )
}
