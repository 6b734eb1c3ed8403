import { useState } from 'react'
import type { AnyRecord } from '../../data/request.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { BaseActionButton } from '../../ui/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/Dialog.tsx'
import { PickerTargetButton } from '../../ui/PickerTargetButton.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { type DocumentKind, kindRules } from './documentKinds.ts'

interface Props {
  kind: DocumentKind
  onChoose: (partner: AnyRecord) => void
}

/** The server makes a new document only for somebody. Whoever names nobody leaves the form. */
export function PartnerQuestion({ kind, onChoose }: Props) {
  const t = useT()
  const { close } = useHistoryStack()
  const [isOpen, setOpen] = useState(true)
  const { partner } = kindRules[kind]
  const what = t(partner ? (`COMMON.${partner.toUpperCase()}S` as TextKey) : 'COMMON.BUSINESSPARTNER')
  const abort = () => {
    setOpen(false)
    void close()
  }
  return (
    <Dialog open={isOpen} title={t('COMMON.SELECTION_REQUIRED')} onClose={abort}>
      <DialogContent>
        <p>{t('ALERTS.PRESELECT_INFO', { what })}</p>
        <PickerPopover
          picker={
            <BusinessPartnerPicker
              entities={partner && [partner]}
              onChange={(chosen: AnyRecord | null) => chosen && onChoose(chosen)}
            />
          }
        >
          {({ ref, onClick }) => (
            <PickerTargetButton
              ref={ref as React.Ref<HTMLDivElement>}
              placeholder={t('COMMON.PICK_FROM', { from: t('COMMON.BUSINESSPARTNER') })}
              onClick={onClick}
            />
          )}
        </PickerPopover>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={abort} />
      </DialogActions>
    </Dialog>
  )
}
