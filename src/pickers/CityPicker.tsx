import { use, useState } from 'react'
import { useDebounced } from '../lib/useDebounced.ts'
import { useLastDefined } from '../lib/useLastDefined.ts'
import { useGetCities } from './cities.ts'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import { ClosePickerContext } from './PickerPopover.tsx'

interface Props extends PickerProps {
  /** Only offers cities with this postal code. */
  postalCodeFilter?: string
  /** Also accepts a typed name that is not in the list. */
  canWriteValue?: boolean
}

/** Picks `{ id, city }`, which both contain the name of the city. */
export function CityPicker({ postalCodeFilter, canWriteValue, ...picker }: Props) {
  const [typed, setTyped] = useState('')
  const text = typed.trim()
  const search = useDebounced(text, 200)
  const { found, ...answer } = useGetCities({ postalCodeFilter, cityFilter: search ? `%${search}%` : undefined })
  const cities = useLastDefined(found) ?? []
  const known = cities.find((city) => city.toLowerCase() === text.toLowerCase())
  // The typed name comes first if it is a city: "Homburg" must not become "Bad Homburg".
  const others = cities.filter((city) => city !== known)
  const names = known ? [known, ...others] : canWriteValue && text ? [...cities, text] : cities
  const close = use(ClosePickerContext)
  const leave = () => {
    const city = known ?? (canWriteValue && text)
    if (city) picker.onChange?.(itemOf(city))
    else close()
  }
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      filterBy="city"
      // "Hannov" means "Hannover". A typed name comes first only if no city begins with it.
      isOfferedLast={({ city }) => !known && city === text && cities.some((other) => beginsWith(other, text))}
      fixedDataSet={{
        ...answer,
        pending: answer.loading || text !== search,
        data: names.map(itemOf),
      }}
      renderItemContent={({ city }) => <span title={city}>{city}</span>}
      onSearchValueChange={setTyped}
      onLeave={leave}
    />
  )
}

const beginsWith = (city: string, text: string) => city.toLowerCase().startsWith(text.toLowerCase())
const itemOf = (city: string) => ({ id: city, city })
