/*
 * Defines the form of a travel receipt and connects it with the data that it needs: accounts,
 * exchange rates and the user's supplier code. `TravelReceiptMask` keeps these in a ref that
 * always has the latest values, and builds the form once around it, so effects and checks read
 * current data although the form object never changes. New receipts start with defaults taken from
 * the last own receipt, and saving a receipt updates them. Changing the kind, currency or an
 * account sets the fields that depend on it.
 */
import { DateTime } from 'luxon'
import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useDefaultCurrency, useExchangeRates } from '../../data/currency.ts'
import { travelReceiptState } from '../../data/travel.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { t, useT } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { useMask } from '../../masks/mask.tsx'
import { COMING, defineForm } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { travelReceiptRecord } from '../../records/travelReceipt.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { createBooking, firstBooking, isMissing, rows } from './booking.ts'
import { ReceiptTab } from './ReceiptTab.tsx'
import { receiptFields } from './receiptFields.ts'

/** Data that the form needs besides the receipt. */
interface Books {
  /** The user's id as a supplier, because expenses are paid like suppliers' invoices. */
  supplierCode: number
  accounts: readonly FormValues[]
  /**
   * Undefined if no rate is known, which `courseOf` turns into NaN.
   */
  rateOf: (currencyId: unknown) => number | undefined
}

/**
 * The same condition as in the travel cost field of `ReceiptTab`. Both have to change together, or
 * the form would demand a field that is disabled.
 */
const isTravel = ({ receiptKind }: FormValues) => receiptKind?.typeOfReceiptType === 'FAHRTKOSTEN'

/**
 * Null entries are removed because `bookingOf` destructures every account while searching.
 */
function useLedgerAccounts({ skip = false } = {}) {
  const { data, pending } = useDataProvider(
    { entity: 'ledgerAccount', data: { id: null, name: null, number: null }, skip },
    WHOLE_LIST,
  )
  return { accounts: data.filter((account) => account !== null), pending }
}

/**
 * Stored receipts need no defaults, so the requests are skipped in edit mode. Values still loading
 * are given as `COMING` rather than left out.
 */
function useReceiptDefaults({ isEditMode }: { isEditMode: boolean }) {
  const user = useUser()
  const { currency, pending } = useDefaultCurrency({ skip: isEditMode })
  // The initializer runs once, so the date stays the same however often the component renders.
  const [now] = useState(() => writeMoment(DateTime.now()))
  const rates = useDataProvider({ entity: 'vatRate', data: { id: null, sentence: null }, skip: isEditMode })
  const last = useSetting(SettingsCatalogue.travelReceiptDefaults()).value
  // The first rate of the list serves rows without a remembered one. It is undefined if the list
  // is empty.
  const usual = rates.pending ? COMING : rates.data[0]?.sentence
  const { accounts, pending: areAccountsPending } = useLedgerAccounts({ skip: isEditMode })
  // The booking waits for the accounts, because `firstBooking` finds them by number. If just the
  // rates are pending, only rows without a rate from the last receipt or its kind get `COMING`.
  return {
    date: now,
    userId: user?.benutzerCode,
    currency: pending ? COMING : currency,
    paymentMethod: last.paymentMethod,
    receiptKind: last.receiptKind,
    ...(areAccountsPending ? comingBooking : firstBooking(last, usual, accounts)),
  }
}

/**
 * Marks the six fields that `firstBooking` may set: `ledgerAccount1` to `ledgerAccount3` and
 * `vat1` to `vat3`.
 */
const comingBooking = Object.fromEntries(
  rows.flatMap((row) => [
    [`ledgerAccount${row}`, COMING],
    [`vat${row}`, COMING],
  ]),
)

/**
 * NaN if the exchange rate is missing. It must not be null, which stored receipts in the company's own currency have.
 */
const courseOf = (currency: FormValues | null, { current: { rateOf } }: { current: Books }) =>
  1 / (currency?.id ? (rateOf(currency.id) ?? Number.NaN) : 1)

/**
 * A table instead of a computed name, because the id field of the first account has no digit.
 */
const accountIds = {
  ledgerAccount1: 'ledgerAccountId',
  ledgerAccount2: 'ledgerAccount2Id',
  ledgerAccount3: 'ledgerAccount3Id',
} as const

/** The id fields of the given accounts. They contain the number of the account, not its id. */
const accountNumbers = (values: FormValues): FormValues =>
  Object.fromEntries(
    Object.entries(accountIds).flatMap(([name, id]) => (name in values ? [[id, values[name]?.number ?? 0]] : [])),
  )

/**
 * Takes the ref and not its value: the form is created once, so values copied here would stay
 * those of the first render.
 */
function receiptForm(books: { current: Books }) {
  const book = createBooking(() => books.current.accounts)
  return defineForm({
    entity: 'travelReceipts',
    startsIn: 'description',
    record: travelReceiptRecord,
    fields: receiptFields,
    attachments: 'file',
    maxFiles: 1,
    title: () => t('MASK.RECEIPT'),
    subTitle: ({ note }) => note ?? '',
    // Copies `localFilename` to `fileName`, the name under which `ReceiptFile` reads it.
    read: ({ file, ...receipt }) => ({
      ...receipt,
      file: file?.map((one: FormValues) => ({ ...one, fileName: one.localFilename })),
    }),
    useDefaults: useReceiptDefaults,
    effects: {
      // The course is the reciprocal of the rate: 1.25 gives 0.8. Without a currency it is 1.
      currency: (currency) => ({ course: courseOf(currency, books) }),
      receiptKind: book,
      receiptKindTravelCost: book,
      // Passing a single account changes its id field alone. A cleared account gives 0.
      ledgerAccount1: (ledgerAccount1) => accountNumbers({ ledgerAccount1 }),
      ledgerAccount2: (ledgerAccount2) => accountNumbers({ ledgerAccount2 }),
      ledgerAccount3: (ledgerAccount3) => accountNumbers({ ledgerAccount3 }),
    },
    // Derives the numbers for all accounts among the values, including those that no effect has
    // handled, such as defaults.
    complete: (values) => ({ ...values, ...accountNumbers(values) }),
    // A rate of 0 passes, since `isMissing` looks for null and undefined. All three rates are
    // required, even in rows without an amount. The currency fails only if the course is NaN and
    // the rate is still unknown now; a null course passes.
    check: (receipt) => ({
      receiptKindTravelCost: isTravel(receipt) && !receipt.receiptKindTravelCost && t('ERROR.FIELD_REQUIRED'),
      ...Object.fromEntries(
        rows.map((row) => [`vat${row}`, isMissing((receipt as FormValues)[`vat${row}`]) && t('ERROR.FIELD_REQUIRED')]),
      ),
      currency:
        Number.isNaN(receipt.course) && Number.isNaN(courseOf(receipt.currency, books)) && t('ERROR.NO_EXCHANGE_RATE'),
    }),
    // The exchange rates may have loaded after the user chose the currency.
    input: (input, { values: { currency } }) =>
      Number.isNaN(input.course) ? { ...input, course: courseOf(currency, books) } : input,
    // The receipt of a colleague stays in their report.
    relations: ({ stored }) => ({
      supplierCode: stored.travelExpenses?.businessPartnerId || books.current.supplierCode,
    }),
    tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ReceiptTab }],
    useLockReason,
  })
}

/**
 * Returns finished text, unlike `useObjection` in `ReceiptLock`. It also waits for `data`, so that
 * a receipt still loading is not reported as locked.
 */
function useLockReason() {
  const t = useT()
  const { isEditMode, data } = useMask()
  const user = useUser()
  if (!user?.supplierCode) return t('ERROR.NO_SUPPLIER')
  const isParked = travelReceiptState(data?.travelExpenses) === 'parked'
  return isEditMode && data && !isParked ? t('ALERTS.TRAVEL_RECEIPT_LOCKED') : undefined
}

/** The form of a receipt for travel expenses. */
export function TravelReceiptMask(props: MaskProps) {
  const supplierCode = useUser()?.supplierCode ?? 0
  const { accounts } = useLedgerAccounts()
  const books = useLatest<Books>({ supplierCode, accounts, rateOf: useExchangeRates() })
  // Created once, so `DefinedMask` gets the same form object on each render.
  const [form] = useState(() => receiptForm(books))
  const defaults = useSetting(SettingsCatalogue.travelReceiptDefaults())
  return (
    <DefinedMask
      {...props}
      form={form}
      onAfterSave={(saved) => {
        // Remembers these values as defaults, because further receipts of a journey are often paid the same way.
        const { vat1, vat2, vat3, paymentMethod, paymentKind, receiptKind, travelExpenses } = saved as FormValues
        // Changing a colleague's receipt must not overwrite the user's own defaults. A receipt
        // without a report counts as own.
        const isOwn = !travelExpenses || travelExpenses.businessPartnerId === supplierCode
        if (isOwn) void defaults.set({ vat1, vat2, vat3, paymentMethod, paymentKind, receiptKind })
        props.onAfterSave?.(saved)
      }}
    />
  )
}
