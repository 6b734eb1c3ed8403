import { use, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { serialQueue } from '../../lib/serialQueue.ts'
import { useFindCities } from '../../pickers/cities.ts'
import { OpenEntriesContext } from '../../ui/fields/openEntry.ts'

interface Options {
  /** Only fills the field if the postal code belongs to a single city. */
  onlyCity?: boolean
}

/**
 * Fills in the city when the user leaves the field of the postal code, once for each code. Only replaces a city that
 * belongs to the last known code. Returns the typed postal code, and the function to call when its field is left.
 */
export function useFoundCity(field: string, postalCode: string, { onlyCity = false }: Options = {}) {
  const { getValues, setValue } = useFormContext()
  const findCities = useFindCities()
  const { add } = use(OpenEntriesContext)
  const codeNow = () => String(getValues(postalCode) ?? '').trim()
  const [typed, setTyped] = useState('')
  const [inTurn] = useState(serialQueue)
  const [known] = useState((): { code: string; cities?: readonly string[] } => ({ code: codeNow() }))

  const fillIn = async () => {
    const code = codeNow()
    if (!code || code === known.code) return
    const [cities, former] = await Promise.all([findCities(code), known.cities ?? findCities(known.code)])
    // A mistyped code has no cities.
    Object.assign(known, { code, cities: cities.length ? cities : former })
    const city = !onlyCity || cities.length === 1 ? cities[0] : undefined
    const current = getValues(field) || ''
    const isOld = former.includes(current) && !cities.includes(current)
    if (city && (!current || isOld)) setValue(field, city, { shouldDirty: true, shouldValidate: true })
  }
  const leave = () => {
    setTyped(codeNow())
    const end = add({ isComing: true })
    inTurn(fillIn).then(end, end)
  }
  return [typed || undefined, leave] as const
}
