import { Info } from 'lucide-react'
import { useState } from 'react'
import { SUPPLIER_ERP_ENTITIES } from '../../core/settings/catalogue.ts'
import { useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import css from './BomDialog.module.css'
import { BomExample } from './BomExample.tsx'
import { type BomStyle, bomStyles, type LastChoice } from './bom.ts'

interface Props {
  open: boolean
  entity: EntityType
  lastStyle?: BomStyle
  onInsert: (choice: LastChoice) => void
  onClose: () => void
}

/** Documents for suppliers do not support the two styles with collapsible parts. */
const supplierStyles = bomStyles.slice(0, 4)

/** Asks in which style a bill of materials is added to the document, with an example of each. */
export function BomDialog({ open, entity, lastStyle = 'BOM_STYLE_1', onInsert, onClose }: Props) {
  const t = useT()
  const [variant, setVariant] = useState(lastStyle)
  const [noShow, setNoShow] = useState(false)
  const nameOf = (style: BomStyle) => `${t('COMMON.VARIANT')} ${style.at(-1)}`
  const offered = SUPPLIER_ERP_ENTITIES.includes(entity) ? supplierStyles : bomStyles
  return (
    <Dialog open={open} title={t('MASK.BILL_OF_MATERIALS_TITLE')} onClose={onClose}>
      <DialogContent>
        <div className={css.form}>
          <PickerPopover
            picker={
              <FixedDataPicker
                clearable={false}
                value={{ id: variant, name: nameOf(variant) }}
                dataSet={offered.map((id) => ({ id, name: nameOf(id) }))}
                onChange={(style) => style && setVariant((style as { id: BomStyle }).id)}
              />
            }
          >
            {({ ref, onClick }) => (
              <PickerTargetButton
                ref={ref}
                label={t('FIELDS.BILL_OF_MATERIALS')}
                value={nameOf(variant)}
                onClick={onClick}
              />
            )}
          </PickerPopover>
          <p className={css.explanation}>
            <Info size={20} aria-hidden />
            {t(`MASK.BILL_OF_MATERIALS_${variant}VAL`)}
          </p>
          <TitledDivider title={t('COMMON.EXAMPLE')} />
          <BomExample style={variant} />
          <LabeledCheckbox
            label={
              <>
                {t('MASK.BILL_OF_MATERIALS_NO_SHOW')}
                <br />
              </>
            }
            caption={t('MASK.BILL_OF_MATERIALS_NO_SHOW_SETTINGS')}
            checked={noShow}
            onChange={(event) => setNoShow(event.target.checked)}
          />
        </div>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onClose} />
        <BaseActionButton title={t('COMMON.INSERT')} autoFocus onClick={() => onInsert({ variant, noShow })} />
      </DialogActions>
    </Dialog>
  )
}
