import { useEffect, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useGetCities } from '../../pickers/cities.ts'

interface Options {
  /** Only fills the field if the postal code belongs to a single city. */
  onlyCity?: boolean
}

/** Fills an empty city after the user has typed a postal code. Returns that postal code and its setter. */
export function useFoundCity(field: 'city' | 'postOfficeBoxLocation', { onlyCity = false }: Options = {}) {
  const { setValue } = useFormContext()
  const isEmpty = useWatch({ name: field, compute: (city) => !city })
  const [postalCode, setPostalCode] = useState('')
  const { found: cities } = useGetCities({ postalCodeFilter: postalCode }, !postalCode.trim())
  const found = onlyCity && cities?.length !== 1 ? undefined : cities?.[0]
  useEffect(() => {
    if (isEmpty && found) setValue(field, found, { shouldDirty: true, shouldValidate: true })
  }, [isEmpty, found, field, setValue])
  return [postalCode || undefined, setPostalCode] as const
}
