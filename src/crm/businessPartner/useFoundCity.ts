import { useEffect, useRef, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { useGetCities } from '../../pickers/cities.ts'

interface Options {
  /** Only fills the field if the postal code belongs to a single city. */
  onlyCity?: boolean
}

/**
 * Fills in the city after the user has typed a postal code, once for each code. Only replaces a city that belongs to the
 * previous code. Returns the typed postal code and its setter.
 */
export function useFoundCity(field: string, postalCode: string, { onlyCity = false }: Options = {}) {
  const { getValues, setValue } = useFormContext()
  const [{ typed, previous }, setCodes] = useState(() => ({
    typed: '',
    previous: String(getValues(postalCode) ?? '').trim(),
  }))
  const { found: cities } = useGetCities({ postalCodeFilter: typed }, !typed)
  const hadCode = !!previous
  const { found: previousCities } = useGetCities({ postalCodeFilter: previous }, !typed || !hadCode)
  const done = useRef('')
  useEffect(() => {
    if (!cities || (hadCode && !previousCities) || done.current === typed) return
    done.current = typed
    const city = !onlyCity || cities.length === 1 ? cities[0] : undefined
    const current = getValues(field) || ''
    const isOld = previousCities?.includes(current) && !cities.includes(current)
    if (city && (!current || isOld)) setValue(field, city, { shouldDirty: true, shouldValidate: true })
  }, [cities, previousCities, hadCode, typed, onlyCity, field, getValues, setValue])
  const find = (text: string) => {
    const code = text.trim()
    setCodes((known) => (code === known.typed ? known : { typed: code, previous: known.typed || known.previous }))
  }
  return [typed || undefined, find] as const
}
