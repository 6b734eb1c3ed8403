import { useEffect, useRef, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { useGetCities } from '../../pickers/cities.ts'

interface Options {
  /** Only fills the field if the postal code belongs to a single city. */
  onlyCity?: boolean
}

/**
 * Fills in the city after the user has typed a postal code, once for each code. Only replaces a city that was filled in
 * for the previous code. Returns the postal code and its setter.
 */
export function useFoundCity(field: 'city' | 'postOfficeBoxLocation', { onlyCity = false }: Options = {}) {
  const { getValues, setValue } = useFormContext()
  const [postalCode, setPostalCode] = useState('')
  const { found: cities } = useGetCities({ postalCodeFilter: postalCode }, !postalCode.trim())
  const last = useRef({ postalCode: '', city: '' })
  useEffect(() => {
    if (!cities || last.current.postalCode === postalCode) return
    const city = (!onlyCity || cities.length === 1 ? cities[0] : undefined) ?? ''
    const current = getValues(field) || ''
    const isOurs = !current || current === last.current.city
    last.current = { postalCode, city: isOurs ? city : '' }
    if (isOurs && city !== current) setValue(field, city, { shouldDirty: true, shouldValidate: true })
  }, [cities, postalCode, onlyCity, field, getValues, setValue])
  return [postalCode || undefined, setPostalCode] as const
}
