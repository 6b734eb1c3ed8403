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
  const [{ typed, previous }, setCodes] = useState(() => ({ typed: '', previous: getValues(postalCode) ?? '' }))
  const { found: cities } = useGetCities({ postalCodeFilter: typed }, !typed.trim())
  const hadCode = !!previous.trim()
  const { found: previousCities } = useGetCities({ postalCodeFilter: previous }, !typed.trim() || !hadCode)
  const done = useRef('')
  useEffect(() => {
    if (!cities || (hadCode && !previousCities) || done.current === typed) return
    done.current = typed
    const city = (!onlyCity || cities.length === 1 ? cities[0] : undefined) ?? ''
    const current = getValues(field) || ''
    const isOld = previousCities?.includes(current) && !cities.includes(current)
    if ((!current || isOld) && city !== current) setValue(field, city, { shouldDirty: true, shouldValidate: true })
  }, [cities, previousCities, hadCode, typed, onlyCity, field, getValues, setValue])
  const find = (code: string) =>
    setCodes((known) => (code === known.typed ? known : { typed: code, previous: known.typed || known.previous }))
  return [typed || undefined, find] as const
}
