import { useState } from 'react'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import {
  type BusinessPartnerEntity,
  BusinessPartnerPicker,
  businessPartnerPickerFields,
} from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { ConfirmedSearchContext } from '../../pickers/PickerPopover.tsx'
import { TypedTextProvider } from '../../pickers/typedText.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './PartnerQuestion.module.css'

interface Props {
  /** The only kind of company that can be chosen; without it both can. */
  partner?: BusinessPartnerEntity
  /** What the company is called, if it is neither customer nor supplier. */
  role?: 'creditor'
  onChoose: (partner: AnyRecord) => void
}

/** Tab chooses, as in the fields of forms. */
const confirmedSearch = { confirm: () => {}, fail: () => {}, takesTab: () => true, isHidden: false }

/**
 * Asks for the company of a new document, because the server cannot create one without it. Cancelling closes the form.
 */
export function PartnerQuestion({ partner, role, onChoose }: Props) {
  const t = useT()
  const { close } = useHistoryStack()
  const [isOpen, setOpen] = useState(true)
  const [entity, setEntity] = useState<BusinessPartnerEntity>(partner ?? 'customer')
  const abort = () => {
    setOpen(false)
    void close()
  }
  const choose = (chosen: AnyRecord | null) => chosen && onChoose(chosen)
  return (
    <Dialog open={isOpen} title={t('COMMON.SELECTION_REQUIRED')} onClose={abort}>
      <DialogContent>
        <p>{t('ALERTS.PRESELECT_INFO', { context: role ?? partner })}</p>
        <div className={css.picker}>
          <TypedTextProvider>
            <ConfirmedSearchContext value={confirmedSearch}>
              <BusinessPartnerPicker
                autoFocus
                entities={partner && [partner]}
                maxItems={7}
                onTabChange={setEntity}
                onChange={choose}
              />
            </ConfirmedSearchContext>
            <PickerFooter entity={entity} data={businessPartnerPickerFields} onChange={choose} />
          </TypedTextProvider>
        </div>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={abort} />
      </DialogActions>
    </Dialog>
  )
}
