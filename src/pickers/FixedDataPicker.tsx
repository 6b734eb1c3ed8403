import type { AnyRecord } from '../data/request.ts'
import { ListPicker, type ListPickerProps } from './ListPicker.tsx'
import type { PickerTabConfig } from './picker.ts'

/** For callers that leave most of a list picker to its maker. */
export type PickerProps = Partial<Omit<Extract<ListPickerProps, PickerTabConfig>, 'tabs'>>

interface Props extends PickerProps {
  /** Each with an `id` and a `name`. */
  dataSet: readonly AnyRecord[]
  /** By name; without it in the given order. */
  sortData?: boolean
}

/** Values that are known already, such as those of an enumeration, all in sight. */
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
