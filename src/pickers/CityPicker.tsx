import { useState } from 'react'
import { useDebounced } from '../lib/useDebounced.ts'
import { useLastDefined } from '../lib/useLastDefined.ts'
import { useGetCities } from './cities.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

interface Props extends PickerProps {
  /** Only offers cities with this postal code. */
  postalCodeFilter?: string
  /** Also accepts a typed name that is not in the list. */
  canWriteValue?: boolean
}

/** Picks `{ id, city }`, which both contain the name of the city. */
export function CityPicker({ postalCodeFilter, canWriteValue, ...picker }: Props) {
  const [typed, setTyped] = useState('')
  const search = useDebounced(typed, 200)
  const { found, ...answer } = useGetCities({ postalCodeFilter, cityFilter: search ? `%${search}%` : undefined })
  const cities = useLastDefined(found) ?? []
  const isKnown = cities.some((city) => city.toLowerCase() === typed.trim().toLowerCase())
  const names = canWriteValue && typed.trim() && !isKnown ? [...cities, typed.trim()] : cities
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      filterBy="city"
      fixedDataSet={{
        ...answer,
        pending: answer.loading || typed !== search,
        data: names.map((city) => ({ id: city, city })),
      }}
      renderItemContent={({ city }) => <span title={city}>{city}</span>}
      onSearchValueChange={setTyped}
    />
  )
}
