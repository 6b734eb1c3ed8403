import type { AnyRecord, AnyRequest, AnyShape } from '../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../data/useDataProvider.ts'
import type { EntityType } from '../model/index.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import { getPickerItemKey } from './picker.ts'

interface SimpleEntityPickerProps extends PickerProps {
  entity: EntityType
  operationName?: string
  data?: AnyShape
  /** The shown and searched field. */
  filterBy?: string | readonly string[]
  vars?: AnyRequest['vars']
  /** An item that is shown before those of the server. */
  first?: AnyRecord
}

/** A picker for short lists, which are loaded completely and searched in memory. */
export function SimpleEntityPicker({
  entity,
  operationName,
  data,
  filterBy = 'name',
  vars,
  first,
  ...picker
}: SimpleEntityPickerProps) {
  const fields = [filterBy].flat()
  const loaded = useDataProvider(
    {
      untyped: true,
      entity,
      operationName,
      vars,
      data: { id: null, ...Object.fromEntries(fields.map((field) => [field, null])), ...data },
    },
    WHOLE_LIST,
  )
  const nameOf = (item: AnyRecord) => String(item[fields[0]!] ?? '')
  const { getItemKey = getPickerItemKey } = picker
  const others = loaded.data.filter((item) => !first || !item || getItemKey(item) !== getItemKey(first))
  return (
    <ListPicker
      filterBy={filterBy}
      renderItemContent={(item) => <span title={nameOf(item)}>{nameOf(item)}</span>}
      {...picker}
      entity={entity}
      fixedDataSet={{ ...loaded, data: first ? [first, ...others] : others }}
    />
  )
}
