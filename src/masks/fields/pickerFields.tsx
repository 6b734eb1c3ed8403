import type { ReactNode } from 'react'
import type { AnyRecord } from '../../data/request.ts'
import { currencyLabel } from '../../i18n/numbers.ts'
import { CityPicker } from '../../pickers/CityPicker.tsx'
import { CountryPicker } from '../../pickers/CountryPicker.tsx'
import { DepartmentPicker } from '../../pickers/DepartmentPicker.tsx'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { type EnumerationName, enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import { LedgerAccountPicker, ledgerAccountText } from '../../pickers/LedgerAccountPicker.tsx'
import { PaymentKindPicker } from '../../pickers/PaymentKindPicker.tsx'
import { PostalCodePicker } from '../../pickers/PostalCodePicker.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { SalutationPicker, salutationText } from '../../pickers/SalutationPicker.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { WorkStatusPicker } from '../../pickers/WorkStatusPicker.tsx'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { PickerField, type PickerFieldProps } from './PickerField.tsx'

type PickerFieldPreset = Omit<PickerFieldProps, 'name'>

/** The props of a preset field. They override the preset. */
export type NamedPickerFieldProps = Partial<PickerFieldPreset> & { name: string }

const pickerField = (preset: PickerFieldPreset) =>
  function NamedPickerField(props: NamedPickerFieldProps): ReactNode {
    return <PickerField {...preset} {...props} />
  }

/** For fields that store only a text or code, while the picker picks records. */
const kept = (field: string): Pick<PickerFieldPreset, 'text' | 'toItem' | 'fromItem'> => ({
  text: (value) => value,
  // 0 is a valid value, for example normal priority.
  toItem: (value) => ((value ?? '') === '' ? null : { id: value, [field]: value }),
  fromItem: (item: AnyRecord) => item[field],
})
const enumeration = (name: EnumerationName): Omit<PickerFieldPreset, 'label'> => ({
  ...kept('id'),
  picker: <EnumPicker of={name} />,
  text: (value) => enumerationText(name, value),
  mark: enumerations[name].mark,
})

// Fields that can be cleared define the resulting value with `empty`.
export const SalutationPickerField = pickerField({
  label: 'INPUTS.SALUTATION',
  picker: <SalutationPicker />,
  text: salutationText,
})
export const DepartmentPickerField = pickerField({
  label: 'INPUTS.DEPARTMENT',
  picker: <DepartmentPicker />,
  empty: null,
})
export const EmployeePickerField = pickerField({
  label: 'COMMON.EMPLOYEE',
  picker: <RecordPicker of="user" favorites />,
  text: (user) => user?.displayName,
  mark: (user) => <UserAvatar userId={user.id} size="m" />,
  empty: null,
})
export const LanguagePickerField = pickerField({
  label: 'COMMON.LANGUAGE',
  picker: <SimpleEntityPicker entity="baseDataLanguage" operationName="GetBaseDataLanguages" />,
  empty: null,
})

export const TaskStatusPickerField = pickerField({
  label: 'COMMON.STATUS',
  ...enumeration('taskStatus'),
  picker: <WorkStatusPicker of="taskStatus" />,
})
export const PriorityPickerField = pickerField({ label: 'INPUTS.PRIORITY', ...enumeration('priority') })
export const TaskPriorityPickerField = pickerField({
  label: 'INPUTS.PRIORITY',
  ...enumeration('taskPriority'),
  // The picker offers the priorities of unread tasks, which are ten higher.
  toItem: (priority) => ((priority ?? '') === '' ? null : { id: (priority % 10) + 10 }),
})
export const TicketStatusPickerField = pickerField({
  label: 'COMMON.STATUS',
  ...enumeration('ticketStatus'),
  picker: <WorkStatusPicker of="ticketStatus" />,
})

export const InboundDeliveryNoteKindPickerField = pickerField({
  label: 'COMMON.STATUS',
  ...enumeration('inboundDeliveryNoteKind'),
})

// Addresses
export const PostalCodePickerField = pickerField({
  label: 'INPUTS.POSTAL_CODE',
  picker: <PostalCodePicker />,
  ...kept('postalCode'),
  empty: null,
})
export const CityPickerField = pickerField({
  label: 'INPUTS.LOCATION',
  picker: <CityPicker />,
  ...kept('city'),
  empty: null,
})
export const CountryPickerField = pickerField({
  label: 'INPUTS.COUNTRY',
  picker: <CountryPicker />,
  ...kept('shortName'),
  toItem: (shortName) => (shortName ? { shortName, longtext: shortName } : null),
  empty: null,
})

// Terms of trade
export const CurrencyPickerField = pickerField({
  label: 'INPUTS.CURRENCY',
  layout: 'half',
  picker: (
    <SimpleEntityPicker
      entity="currency"
      operationName="GetCurrencies"
      renderItemContent={(currency) => <span>{currencyLabel(currency)}</span>}
    />
  ),
  text: currencyLabel,
})
export const TaxGroupPickerField = pickerField({
  label: 'INPUTS.BASE_DATA_TAX',
  picker: <SimpleEntityPicker entity="taxGroup" />,
})
export const PriceGroupPickerField = pickerField({
  label: 'COMMON.PRICE_GROUP',
  picker: <SimpleEntityPicker entity="priceGroup" data={{ isGrossPrice: null }} />,
})
export const LedgerAccountPickerField = pickerField({
  label: 'INPUTS.STANDARD_ACCOUNT',
  picker: <LedgerAccountPicker />,
  text: ledgerAccountText,
  empty: null,
})
export const PaymentKindPickerField = pickerField({
  label: 'INPUTS.PAYMENT_KIND',
  picker: <PaymentKindPicker />,
  text: (kind) => kind?.note,
})
export const PartialInvoiceLogicPickerField = pickerField({
  label: 'INPUTS.PARTIAL_INVOICE_CALCULATION_LOGIC',
  picker: <SimpleEntityPicker entity="partialInvoiceLogic" operationName="GetPartialInvoiceCalculationLogics" />,
  empty: null,
})
export const DeliveryKindPickerField = pickerField({
  label: 'INPUTS.DELIVERY_KIND',
  picker: (
    <SimpleEntityPicker
      entity="deliveryKind"
      operationName="GetDeliveryKinds"
      filterBy="text"
      data={{ longtext: null }}
    />
  ),
  text: (kind) => kind?.text,
  empty: null,
})
export const TourPickerField = pickerField({
  label: 'COMMON.TOUR',
  picker: <SimpleEntityPicker entity="tour" operationName="GetTours" />,
  empty: null,
})
export const InvoiceFormPickerField = pickerField({
  label: 'INPUTS.INVOICE_FORM',
  ...enumeration('invoiceForm'),
  empty: null,
})
export const EInvoiceFormatPickerField = pickerField({
  label: 'INPUTS.E_INVOICE_FORMAT',
  ...enumeration('eInvoiceFormat'),
  empty: null,
})
