import { useDataProvider } from './useDataProvider.ts'

/** The currency in which the company keeps its books. */
export function useDefaultCurrency(skip = false) {
  const { data: settings } = useDataProvider(
    { entity: 'generalSettings', data: { id: null, value: null }, vars: { name: ['LeitwährungCode'] } },
    skip,
  )
  const { data: currencies } = useDataProvider({ entity: 'currency', data: { id: null, name: null } }, skip)
  return currencies.find((currency) => currency?.id === settings[0]?.value) ?? undefined
}
