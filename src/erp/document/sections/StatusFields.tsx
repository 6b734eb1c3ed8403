import { useFormContext, useWatch } from 'react-hook-form'
import { useUser } from '../../../core/user.tsx'
import { permissionRules } from '../../../data/permissions.ts'
import { useT } from '../../../i18n/texts.ts'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { useMayEdit } from '../../../masks/mask.tsx'
import { EnumPicker } from '../../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../../pickers/enumerations.tsx'
import { PickerPopover } from '../../../pickers/PickerPopover.tsx'
import { PickerTargetButton } from '../../../ui/fields/PickerTargetButton.tsx'
import { useDocumentLock } from '../DocumentFrame.tsx'
import { useDraftValue } from '../DraftContext.tsx'

/**
 * Derives the status from two flags. The second implies the first: closed documents are frozen, paid invoices are
 * booked.
 */
const statusOf = <const S extends readonly string[]>(statuses: S, first: unknown, second: unknown): S[number] =>
  statuses[second ? 2 : first ? 1 : 0]!

const documentStatuses = ['OPEN', 'FROZEN', 'FROZEN_AND_LOCKED'] as const
const invoiceStatuses = ['OPEN', 'RA', 'RA_AND_PAID'] as const

/** Changes whether the document can be edited. The choice can be undone until the document is saved. */
export function DocumentStatusField() {
  const t = useT()
  const { setValue } = useFormContext()
  const [frozen, isClosed] = useWatch({ name: ['frozen', 'isClosed'] })
  const isStored = useDraftValue(({ stored }) => !!(stored.frozen || stored.isClosed)) ?? true
  const user = useUser()
  const mayEdit = useMayEdit()
  const mayChange = mayEdit && !!user && permissionRules.canChangeErpStatus(user)
  const { isBlocked } = useDocumentLock()
  const status = statusOf(documentStatuses, frozen, isClosed)
  const choose = ({ id }: { id: string }) => {
    const options = { shouldDirty: true, shouldValidate: true }
    setValue('frozen', id !== 'OPEN', options)
    setValue('isClosed', id === 'FROZEN_AND_LOCKED', options)
  }
  return (
    <PickerPopover
      picker={<EnumPicker of="documentStatus" value={{ id: status }} onChange={choose} clearable={false} />}
    >
      {({ ref, onClick }) => (
        <PickerTargetButton
          ref={ref}
          className={layoutClass('half')}
          label={t('COMMON.STATUS')}
          value={enumerationText('documentStatus', status)}
          disabled={!mayChange || isStored || isBlocked}
          onClick={onClick}
        />
      )}
    </PickerPopover>
  )
}

/** Read-only, because the status of an invoice is changed in the accounting. */
export function InvoiceStatusField() {
  const t = useT()
  const [ra, paid] = useWatch({ name: ['ra', 'paid'] })
  return (
    <PickerTargetButton
      disabled
      className={layoutClass('half')}
      label={t('COMMON.STATUS')}
      value={enumerationText('invoiceStatus', statusOf(invoiceStatuses, ra, paid))}
    />
  )
}
