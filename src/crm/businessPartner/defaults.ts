import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useTenant } from '../../core/tenant.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { COMING } from '../../masks/record/form.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import { type GroupEntity, useGroupQuery } from '../../pickers/GroupPicker.tsx'
import { generalTerms } from '../../pickers/PaymentKindPicker.tsx'

/** The server's id for the company's own language. */
const OWN_LANGUAGE = 0

export function useCustomerDefaults(mask: MaskConfig): ValuesOf<'customer'> {
  const paymentKindId = useSetting(SettingsCatalogue.defaultPaymentKindId()).value
  const { data: paymentKinds, pending } = useDataProvider({
    entity: 'paymentKind',
    data: { note: null, id: null },
    skip: mask.isEditMode || !paymentKindId,
  })
  const paymentKind = paymentKinds.find(({ id }) => id === paymentKindId) ?? generalTerms()
  return {
    ...useSharedDefaults(mask),
    ...useGroupDefault('customerGroup', useSetting(SettingsCatalogue.defaultCustomerGroupId()).value, mask),
    customerIndividualPriceList: [],
    paymentDeadline: useSetting(SettingsCatalogue.defaultPaymentDeadlineDays()).value,
    skonto: useSetting(SettingsCatalogue.defaultSkontoPercent()).value,
    skontoDurationDays: useSetting(SettingsCatalogue.defaultSkontoDeadlineDays()).value,
    dunningTolerance: useSetting(SettingsCatalogue.defaultDunningToleranceDays()).value,
    paymentKind: pending ? COMING : paymentKind,
    paymentId: pending ? COMING : paymentKind.id,
  }
}

export function useSupplierDefaults(mask: MaskConfig): ValuesOf<'supplier'> {
  return {
    ...useSharedDefaults(mask),
    ...useGroupDefault('supplierGroup', useSetting(SettingsCatalogue.defaultSupplierGroupId()).value, mask),
    purchasePriceList: [],
  }
}

function useSharedDefaults({ isEditMode }: MaskConfig) {
  const { activeTenantData } = useTenant()
  const { data: languages, pending } = useDataProvider({
    entity: 'baseDataLanguage',
    data: { id: null, name: null },
    skip: isEditMode,
  })
  return {
    isPrivateCustomer: false,
    number: 0,
    contactList: [],
    bankDetailsList: [],
    skonto: 0,
    skonto2: 0,
    skonto2DurationDays: 0,
    skontoDurationDays: 0,
    paymentDeadline: 0,
    dunningTolerance: 0,
    dontConsiderIntrastat: 1,
    country: activeTenantData?.country,
    language: pending ? COMING : languages.find(({ id }) => id === OWN_LANGUAGE),
    discount2: 0,
    discount3: 0,
    discount4: 0,
    discountProposal: 0,
    creditLimit: 0,
  }
}

function useGroupDefault(entity: GroupEntity, wanted: number, { isEditMode }: MaskConfig) {
  const { data, loading } = useGroupQuery(entity, { skip: isEditMode || !wanted })
  return { group: loading ? COMING : (data?.groups.find(({ id }) => id === wanted) ?? null) }
}
