/*
 * Shows the price group of the document as a button that opens a picker, and puts a confirmation
 * between the choice and the form. The current group comes from the form field `priceGroup`, the
 * rows that decide whether to ask come from the draft. An accepted choice goes two ways: the draft
 * receives the answer in `REPRICE`, the form receives the new group.
 */
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useStaysOpen } from '../document/DocumentFrame.tsx'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { usePositionsContext } from './PositionsContext.ts'
import css from './positions.module.css'

/**
 * Another price group can change the price of every position. The user is asked, and the answer is sent with the
 * change.
 */
export function PriceGroupChangeField() {
  const t = useT()
  const { confirm } = useDialogs()
  const { disabled } = usePositionsContext()
  const { draft } = useDocumentContext()
  const { value: priceGroup, onChange, error } = useMaskController({ name: 'priceGroup' }).field
  const frozen = useWatch({ name: 'frozen' })
  const staysOpen = useStaysOpen()
  // Locked until `frozen` is loaded.
  const isLocked = frozen === false ? (staysOpen ?? disabled) : true
  const change = async (group: AnyRecord | null) => {
    // Choosing the group that is already set ends here, so it neither asks the user nor sends
    // `REPRICE`.
    if (!draft || !group || group.id === priceGroup?.id) return
    // Without rows there is no price to change, so the question is skipped and the choice counts
    // as confirmed.
    const isSure =
      !draft.rows.length ||
      (await confirm({
        title: t('COMMON.CHANGE'),
        description: t('ERP.GROUP_PICKER.CHANGE_QUESTION'),
        confirmLabel: t('COMMON.YES'),
        cancelLabel: t('ALERTS.BTN_ABORT'),
      }))
    if (!isSure) return
    // The head change is empty because the group itself goes through `onChange`; this call only
    // hands over the answer.
    draft.changeHead({}, [REPRICE])
    onChange(group)
  }
  return (
    <PickerPopover
      width="content"
      disabled={isLocked}
      picker={
        <SimpleEntityPicker
          entity="priceGroup"
          data={{ isGrossPrice: null }}
          clearable={false}
          value={priceGroup}
          onChange={(group) => void change(group)}
        />
      }
    >
      {({ ref, onClick }) => (
        <PickerTargetButton
          fieldStyle="underline"
          ref={ref}
          className={css.choice}
          label={t('COMMON.PRICE_GROUP')}
          value={priceGroup?.name}
          error={error}
          disabled={isLocked}
          onClick={onClick}
        />
      )}
    </PickerPopover>
  )
}

const REPRICE = { type: 'BZ_OBJECT_CHANGE_PRICE_GROUP_CHANGE_PRICE', result: 'YES' } as const
