/*
 * Defines the form in which payments are recorded on an existing invoice, and the mask that shows
 * it. The tab edits the form's payments list; on saving, that list is compared with the stored
 * one, and only new and changed rows go out, as relations of the invoice.
 */
import { useUser } from '../../../core/user.tsx'
import { permissionRules } from '../../../data/permissions.ts'
import { t } from '../../../i18n/texts.ts'
import { DefinedMask } from '../../../masks/DefinedMask.tsx'
import { defineForm } from '../../../masks/record/form.ts'
import { isNewEntry, listChanges } from '../../../masks/record/recordLists.ts'
import type { MaskProps } from '../../../ui/screens/screens.tsx'
import { PaymentsTab } from './PaymentsTab.tsx'
import { isFilled, nameOfInvoice, paidInvoiceFields, toPaymentInput } from './payments.ts'

/** The form for the payments of an invoice. It does not change the invoice itself. */
const paymentsForm = defineForm({
  entity: 'inboundInvoice',
  fields: paidInvoiceFields,
  title: () => t('INPUTS.OPEN_PAYMENT_MASK'),
  subTitle: nameOfInvoice,
  useRights: () => {
    const user = useUser()
    // Without a signed-in user this is false, so the mask can then only be read.
    return { create: false, read: true, update: !!user && permissionRules.canRecordPayments(user), delete: false }
  },
  // Drops the rules for the invoice's own fields, which this form only shows.
  relaxed: (schema) => ({ ...schema, required: [], properties: {} }),
  input: ({ id }) => ({ id }),
  relations: ({ values, stored }) => {
    const { changed = [] } = listChanges(values.payments, stored.payments) ?? {}
    // A new row without amount, account and text is left out, while a stored row that was emptied
    // is still sent as a modification. Deletions are not collected here because the table sends
    // them at once.
    const [add, modify] = [
      changed.filter((payment) => isNewEntry(payment) && isFilled(payment)),
      changed.filter((payment) => !isNewEntry(payment)),
    ]
    return { payments: { add: add.map(toPaymentInput), modify: modify.map(toPaymentInput) } }
  },
  Menu: () => null,
  tabs: [{ value: 'payments', label: 'COMMON.PAYMENTS', content: PaymentsTab }],
})

export const InboundInvoicePaymentsMask = (props: MaskProps) => <DefinedMask {...props} form={paymentsForm} />
