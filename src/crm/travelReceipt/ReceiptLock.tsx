/*
 * Locks the receipt's form and explains why. `ReceiptFrame` and `ReceiptNotice` ask the same
 * `useObjection`, so that lock and banner agree.
 */
import type { ReactNode } from 'react'
import { useUser } from '../../core/user.tsx'
import { travelReceiptState } from '../../data/travel.ts'
import { useT } from '../../i18n/texts.ts'
import { FormBanner } from '../../masks/FormBanner.tsx'
import { MaskLockProvider } from '../../masks/MaskLockProvider.tsx'
import { useMask } from '../../masks/mask.tsx'

/** Why nobody can change the receipt. */
function useObjection() {
  // A missing supplier code comes first and also stops new receipts; the state matters only in
  // edit mode, where anything but `parked` locks.
  const { isEditMode, data } = useMask()
  const user = useUser()
  if (!user?.supplierCode) return 'ERROR.NO_SUPPLIER'
  return isEditMode && travelReceiptState(data?.travelExpenses) !== 'parked'
    ? 'ALERTS.TRAVEL_RECEIPT_LOCKED'
    : undefined
}

export const ReceiptFrame = ({ children }: { children: ReactNode }) => (
  <MaskLockProvider forceLock={!!useObjection()}>{children}</MaskLockProvider>
)

export function ReceiptNotice() {
  const t = useT()
  const objection = useObjection()
  return objection && <FormBanner text={t(objection)} />
}
