import type { AnyRecord } from '../data/request.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

/** Returns "Frau / Sehr geehrte Frau". */
export const salutationText = (salutation: AnyRecord | null | undefined) =>
  [salutation?.name, salutation?.standardletterSalutation].filter(Boolean).join(' / ')

export const SalutationPicker = (picker: PickerProps) => (
  <SimpleEntityPicker
    clearable={false}
    {...picker}
    entity="salutation"
    data={{ nameOrFirstName: null }}
    filterBy={['name', 'standardletterSalutation']}
    renderItemContent={(item) => <span title={item.name}>{salutationText(item)}</span>}
  />
)
