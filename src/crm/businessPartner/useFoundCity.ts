import { useEffect, useRef, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { useGetCities } from '../../pickers/cities.ts'

interface Options {
  /** Only fills the field if the postal code belongs to a single city. */
  onlyCity?: boolean
}

/**
 * Fills in the city after the user has typed a postal code, once for each code. Only replaces a city that belongs to the
 * last known code. Returns the typed postal code and its setter.
 */
export function useFoundCity(field: string, postalCode: string, { onlyCity = false }: Options = {}) {
  const { getValues, setValue } = useFormContext()
  const [typed, setTyped] = useState('')
  const [stored] = useState(() => String(getValues(postalCode) ?? '').trim())
  const { found: cities } = useGetCities({ postalCodeFilter: typed }, !typed)
  const { found: storedCities } = useGetCities({ postalCodeFilter: stored }, !typed || !stored)
  const done = useRef<{ code: string; cities?: readonly string[] }>({ code: stored })
  useEffect(() => {
    if (!cities || (stored && !storedCities) || done.current.code === typed) return
    const former = done.current.cities ?? storedCities
    // A mistyped code has no cities.
    done.current = { code: typed, cities: cities.length ? cities : former }
    const city = !onlyCity || cities.length === 1 ? cities[0] : undefined
    const current = getValues(field) || ''
    const isOld = former?.includes(current) && !cities.includes(current)
    if (city && (!current || isOld)) setValue(field, city, { shouldDirty: true, shouldValidate: true })
  }, [cities, storedCities, stored, typed, onlyCity, field, getValues, setValue])
  return [typed || undefined, (text: string) => setTyped(text.trim())] as const
}
