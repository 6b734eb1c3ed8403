/*
 * Locks an invoice on which something was paid and tells the user why. `isPaid` decides both, so
 * the lock and the banner appear together. All components read the record from the mask and must
 * be rendered within it.
 */
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { FormBanner } from '../../masks/FormBanner.tsx'
import { MaskLockProvider } from '../../masks/MaskLockProvider.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/values.ts'
import { useRefusedFields } from '../document/saving.ts'

/** What was paid, wholly or in part, stays as it is. */
export const isPaid = ({ paid, payedSum }: FormValues = {}) => !!paid || !!payedSum

export const InvoiceActions = ({ children }: { children: ReactNode }) => (
  <MaskLockProvider forceLock={isPaid(useMask().data)}>{children}</MaskLockProvider>
)

/**
 * The lock encloses all children, so it also reaches controls nested deeper in the form.
 */
export function InvoiceFrame({ children }: { children: ReactNode }) {
  useRefusedFields('inboundInvoice')
  return <InvoiceActions>{children}</InvoiceActions>
}

export function InvoiceNotice() {
  const t = useT()
  const { data } = useMask()
  // Also covers a record that is not loaded yet, because `isPaid` takes `undefined` as an empty
  // record.
  if (!isPaid(data)) return null
  return <FormBanner text={t('ALERTS.INCOMING_INVOICE_PAYMENTS_EXIST_NO_EDIT', { number: data?.rNumber })} />
}
