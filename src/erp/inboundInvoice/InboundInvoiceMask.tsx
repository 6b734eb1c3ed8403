/*
 * Shows an incoming invoice, either its payments or the form of the invoice itself. The form is
 * described by one definition, which names the fields, checks and tabs and carries the hooks for
 * loading, saving and locking. Those hooks are only handed over here, and the mask calls them
 * within the `DraftProvider`. Loading starts from an existing invoice or from a supplier, which
 * may come from a template or from a question to the user.
 */
import { type ReactNode, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { t, useT } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { type MaskConfig, useMask } from '../../masks/mask.tsx'
import { defineForm, type FormDefinition, type FormSource } from '../../masks/record/form.ts'
import { parseMaskTemplate } from '../../masks/record/template.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { DraftProvider } from '../document/DraftContext.tsx'
import { MAX_NUMBER } from '../document/documentOperations.ts'
import { usePartnerQuestion } from '../document/PartnerQuestion.tsx'
import { useRefusedFields, useSaveDraft } from '../document/saving.ts'
import { useDraftSource } from '../document/useDraftSource.ts'
import { InvoiceMenu } from './InvoiceMenu.tsx'
import { dateEffects, type ReferenceField } from './invoiceDates.ts'
import { invoiceFormFields } from './invoiceFields.ts'
import { invoiceDrafts } from './invoiceOperations.ts'
import { InboundInvoicePaymentsMask } from './payments/InboundInvoicePaymentsMask.tsx'
import { GeneralTab } from './sections/GeneralTab.tsx'
import { MoreTab } from './sections/MoreTab.tsx'

/**
 * Takes a ref and not the value, because the definition is built only once. The date effects read
 * `reference.current` when they need it, so they follow a setting that changes while the form is
 * open.
 */
const invoiceForm = (reference: { current: ReferenceField }) =>
  defineForm({
    entity: 'inboundInvoice',
    startsIn: 'rNumberAtSupplier',
    fields: invoiceFormFields,
    attachments: 'belegList',
    // Without a supplier the subtitle is an empty text.
    subTitle: ({ supplier }) => supplier?.name ?? '',
    takeOver: false,
    useSource: useInvoiceSource,
    useSave: useSaveInvoice,
    Menu: InvoiceMenu,
    Frame: InvoiceFrame,
    useLockReason,
    // Copies the `name` of each attachment to `fileName` and passes everything else through
    // unchanged. An invoice without a list of attachments keeps `undefined`.
    read: ({ belegList, ...invoice }) => ({
      ...invoice,
      belegList: belegList?.map((file: AnyRecord) => ({ ...file, fileName: file.name })),
    }),
    idLinks: {
      supplier: { to: 'businessPartnerId', empty: 0 },
      bankDetails: { to: 'bankDetailsId', empty: 0 },
      currency: { to: 'currencyId', empty: 0 },
      paymentKind: { to: 'paymentId', empty: 0 },
      approvalByUser: { to: 'approvedByUserId', empty: 0 },
      releaseUser: { to: 'releaseUserId', empty: 0 },
      blockedByUser: { to: 'lockUserCode', empty: 0 },
    },
    effects: {
      // Bank details belong to one supplier, so those of the previous one must not stay when the
      // supplier changes.
      supplier: () => ({ bankDetails: null }),
      ...dateEffects(() => reference.current),
    },
    // A falsy result means that the field has no error. The supplier needs both the record and its
    // id, and the 0 that `idLinks` uses for an empty link counts as missing. The message about the
    // number names the first number that is too high: if the maximum were 999, then 999 would
    // pass, and 1000 would be refused with "1000" in the text.
    check: ({ supplier, businessPartnerId, rNumber }) => ({
      supplier: !(supplier && businessPartnerId) && t('ERROR.FIELD_REQUIRED'),
      rNumber: rNumber > MAX_NUMBER && t('ERROR.TOO_BIG_NUMBER', { value: MAX_NUMBER + 1 }),
    }),
    tabs: [
      { value: 'general', label: 'MASK.GENERAL', content: GeneralTab },
      { value: 'more', label: 'MASK.MORE', content: MoreTab },
      { value: 'individual', label: 'MASK.INDIVIDUAL' },
      'history',
    ],
  })

/**
 * The form of an incoming invoice. The "payments" tab has a form of its own, because payments stay editable when the
 * invoice is locked.
 */
export const InboundInvoiceMask = (props: MaskProps) =>
  props.openTab === 'payments' ? <InboundInvoicePaymentsMask {...props} /> : <InvoiceMask {...props} />

/** The form of the invoice itself. */
function InvoiceMask(props: MaskProps) {
  // The same setting is edited in `InboundInvoiceSettingsView`. It decides whether the date of
  // receipt or the date of the invoice is the reference.
  const isFromReceipt = useSetting(SettingsCatalogue.inboundInvoiceExpireDateCalculationByDateOfReceipt()).value
  const reference = useLatest<ReferenceField>(isFromReceipt ? 'receivedDate' : 'date')
  // The initializer runs once per mount, so the definition, with its hooks and components, stays
  // the same object across renders. Changes of the setting get through by the ref.
  const [form] = useState(() => invoiceForm(reference))
  return (
    <DraftProvider>
      <DefinedMask {...props} form={form} />
    </DraftProvider>
  )
}

/**
 * Adds no markup. It is a component so that the hook has a place to run around the content of the
 * form.
 */
function InvoiceFrame({ children }: { children: ReactNode }) {
  useRefusedFields('inboundInvoice')
  return children
}

/** Invoices with payments cannot be changed. */
function useLockReason() {
  const t = useT()
  // Before the data is there, all three are `undefined`. The comparison with 0 is then false, and
  // nothing is locked.
  const { paid, payedSum, rNumber } = useMask().data ?? {}
  // A partial payment is enough: a `payedSum` of 50 locks the invoice even if `paid` is not set.
  // The returned text is the reason; `undefined` means unlocked.
  return paid || payedSum > 0 ? t('ALERTS.INCOMING_INVOICE_PAYMENTS_EXIST_NO_EDIT', { number: rNumber }) : undefined
}

const useSaveInvoice = (mask: MaskConfig, form: FormDefinition) => useSaveDraft(mask, form, 'receipts')

/**
 * Loads a draft of the invoice. For a new one it asks for the supplier, unless the template names one. Projects do not
 * have a supplier.
 */
function useInvoiceSource(mask: MaskConfig): FormSource {
  const { partner: chosen, question } = usePartnerQuestion({ partners: ['supplier'], role: 'creditor' })
  // Joins entity and id with a colon, the form that the parser takes. Without a template the
  // result stays falsy, and the lines below yield `undefined`.
  const template = mask.template && parseMaskTemplate(`${mask.template.entity}:${mask.template.id}`)
  const projectId = template?.entity === 'project' ? template.id : undefined
  // A template may name a partner of another type, and its id must not be used as that of a
  // supplier.
  const named = template?.businessPartnerType === 'supplier' ? template.businessPartnerId : undefined
  // The user's answer goes before the supplier of the template.
  const supplierId = chosen?.id ?? named
  // An existing invoice is loaded by its id, whatever the template says. A new one needs a
  // supplier: a project alone gives no origin, and its id only goes along once the supplier is
  // known. For example, project 7 gives `undefined` at first, and after the choice of supplier 12
  // it gives `{ supplierId: 12, projectId: 7 }`.
  const origin = mask.isEditMode ? { invoiceId: Number(mask.id) } : supplierId ? { supplierId, projectId } : undefined
  return useDraftSource(mask, invoiceDrafts, origin, question)
}
