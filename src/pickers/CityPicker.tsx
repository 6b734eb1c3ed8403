import { useState } from 'react'
import { useGetCities } from './cities.ts'
import { ListPicker, type PickerProps } from './ListPicker.tsx'

interface Props extends PickerProps {
  /** Only the cities of this postal code. */
  postalCodeFilter?: string
  /** The typed text can be taken as it is. */
  canWriteValue?: boolean
}

export function CityPicker({ postalCodeFilter, canWriteValue, ...picker }: Props) {
  const [search, setSearch] = useState('')
  const cities = useGetCities({ postalCodeFilter, cityFilter: search ? `%${search}%` : undefined }) ?? []
  const isKnown = cities.some((city) => city.toLowerCase() === search.trim().toLowerCase())
  const names = canWriteValue && search.trim() && !isKnown ? [...cities, search.trim()] : cities
  return (
    <ListPicker
      {...picker}
      entity="customer"
      data={{ id: null }}
      filterBy="city"
      fixedDataSet={{ data: names.map((city) => ({ id: city, city })) }}
      renderItemContent={({ city }) => <span>{city}</span>}
      onSearchValueChange={setSearch}
    />
  )
}
