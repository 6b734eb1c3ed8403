import { use, useState } from 'react'
import { useDebounced } from '../lib/useDebounced.ts'
import { useLastDefined } from '../lib/useLastDefined.ts'
import { useGetPostalCodes } from './cities.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import { ClosePickerContext } from './PickerPopover.tsx'

/** Picks `{ id, postalCode }`, which both contain the code. The typed code comes first, because the list has none from abroad. */
export function PostalCodePicker(picker: PickerProps) {
  const [typed, setTyped] = useState('')
  const text = typed.trim()
  const search = useDebounced(text, 300)
  const { found, ...answer } = useGetPostalCodes({ postalCodeFilter: search ? `${search}%` : undefined })
  const codes = useLastDefined(found) ?? []
  const close = use(ClosePickerContext)
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      filterBy="postalCode"
      fixedDataSet={{
        ...answer,
        pending: answer.loading || text !== search,
        data: (text ? [text, ...codes.filter((code) => code !== text)] : codes).map(itemOf),
      }}
      renderItemContent={({ postalCode }) => <span>{postalCode}</span>}
      onSearchValueChange={setTyped}
      onLeave={() => (text ? picker.onChange?.(itemOf(text)) : close())}
    />
  )
}

const itemOf = (postalCode: string) => ({ id: postalCode, postalCode })
