import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../layers/Dialog.tsx'

interface Props {
  open: boolean
  reason?: string
  onAnswer: (discard: boolean) => void
  /** Adds a button that saves the changes before leaving. */
  onSave?: () => void
}

export function UnsavedChangesDialog({ open, reason, onAnswer, onSave }: Props) {
  const t = useT()
  return (
    <Dialog open={open} title={t('ALERTS.UNSAVED_CHANGES_TITLE')} onClose={() => onAnswer(false)}>
      <DialogContent>{reason ?? t(onSave ? 'ALERTS.UNSAVED_CHANGES_SAVE' : 'ALERTS.UNSAVED_CHANGES')}</DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.CONTINUE_EDITING')} onClick={() => onAnswer(false)} autoFocus={!onSave} />
        <BaseActionButton title={t('ALERTS.DISCARD')} onClick={() => onAnswer(true)} />
        {onSave && <BaseActionButton title={t('ALERTS.BTN_SAVE')} onClick={onSave} autoFocus />}
      </DialogActions>
    </Dialog>
  )
}
