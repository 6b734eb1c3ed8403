import { formatNumber } from '../i18n/numbers.ts'
import { useDataProvider } from './useDataProvider.ts'

/** The currency of the company's accounts. */
export function useDefaultCurrency({ skip = false } = {}) {
  const settings = useDataProvider({
    entity: 'generalSettings',
    data: { id: null, value: null },
    vars: { name: ['LeitwährungCode'] },
    skip,
  })
  const currencies = useDataProvider({ entity: 'currency', data: { id: null, name: null }, skip })
  return {
    currency: currencies.data.find((currency) => currency?.id === settings.data[0]?.value) ?? undefined,
    pending: settings.pending || currencies.pending,
  }
}

/** The price of one unit of each currency in the company's own; undefined if unknown. The newest rate counts. */
export function useExchangeRates() {
  const { data } = useDataProvider({
    entity: 'exchangeRate',
    data: { id: null, currencyId: null, kursDatum: null, course: null },
  })
  return (currencyId: unknown) => {
    const known = data.filter((rate) => rate?.currencyId === currencyId)
    const newest = known.toSorted((a, b) => String(b!.kursDatum).localeCompare(String(a!.kursDatum)))[0]
    return Number(newest?.course) || undefined
  }
}

/** How many units of a currency one unit of the company's own buys. */
export const formattedRate = (rate: number | undefined) => (rate ? formatNumber(1 / rate) : '?')
