import { useState } from 'react'
import { useDebounced } from '../lib/useDebounced.ts'
import { useLastDefined } from '../lib/useLastDefined.ts'
import { useGetPostalCodes } from './cities.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

/** Picks `{ id, postalCode }`, which both contain the code. */
export function PostalCodePicker(picker: PickerProps) {
  const [typed, setTyped] = useState('')
  const search = useDebounced(typed, 300)
  const { found, ...answer } = useGetPostalCodes({ postalCodeFilter: search ? `${search}%` : undefined })
  const codes = useLastDefined(found) ?? []
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      filterBy="postalCode"
      fixedDataSet={{
        ...answer,
        pending: answer.loading || typed !== search,
        data: codes.map((postalCode) => ({ id: postalCode, postalCode })),
      }}
      renderItemContent={({ postalCode }) => <span>{postalCode}</span>}
      onSearchValueChange={setTyped}
    />
  )
}
