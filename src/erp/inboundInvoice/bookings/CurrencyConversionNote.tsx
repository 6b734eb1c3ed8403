/*
 * Compares the currency of the invoice with the default currency and, if they differ, shows both
 * with the exchange rate. A new invoice gets this as a warning, an existing one as plain
 * information.
 */
import { Info, TriangleAlert } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { formattedRate, useDefaultCurrency, useExchangeRates } from '../../../data/currency.ts'
import { MarkedText } from '../../../i18n/MarkedText.tsx'
import { currencyLabel } from '../../../i18n/numbers.ts'
import { useMask } from '../../../masks/mask.tsx'
import css from './BookingsSection.module.css'

/** Says in which currency the user types amounts, and in which the server stores them. */
export function CurrencyConversionNote() {
  const { isCreateMode } = useMask()
  const currency = useWatch({ name: 'currency' })
  const { currency: own } = useDefaultCurrency()
  const rateOf = useExchangeRates()
  // Both currencies must be known and differ. If the own currency has id 1, an invoice with id 1
  // shows nothing, and one with id 2 shows the note.
  if (!currency?.id || !own || currency.id === own.id) return null
  const values = {
    original: currencyLabel(currency),
    converted: currencyLabel(own),
    rate: formattedRate(rateOf(currency.id)),
  }
  // `undefined` leaves the attribute out, whereas `false` would be written as text.
  return (
    <span className={css.note} data-warning={isCreateMode || undefined}>
      {isCreateMode ? <TriangleAlert size={16} aria-hidden /> : <Info size={16} aria-hidden />}
      <span>
        <MarkedText
          text={isCreateMode ? 'OTHER.CURRENCY_CONVERSION_WARNING' : 'OTHER.CURRENCY_CONVERSION_INFO'}
          values={values}
          tags={{ 1: (part) => <b>{part}</b> }}
        />
      </span>
    </span>
  )
}
