import type { AnyRecord } from '../data/request.ts'
import { ListPicker, type ListPickerProps } from './ListPicker.tsx'
import type { PickerTabConfig } from './picker.ts'

/** Props for pickers that preset most of the list picker. */
export type PickerProps = Partial<Omit<Extract<ListPickerProps, PickerTabConfig>, 'tabs'>>

interface Props extends PickerProps {
  /** Items with `id` and `name`. */
  dataSet: readonly AnyRecord[]
  /** Sorts the items by name; by default they keep their order. */
  sortData?: boolean
}

/** Offers values that need no request, such as those of an enumeration, without a search field. */
export const FixedDataPicker = ({ dataSet, sortData, ...picker }: Props) => (
  <ListPicker
    layout="simple"
    maxItems={dataSet.length}
    filterBy="name"
    sortBy="name"
    fixedDataSet={{ data: [...dataSet] }}
    sortFixedData={sortData}
    renderItemContent={({ name }) => <span title={name}>{name}</span>}
    {...picker}
  />
)
