import { useEffect, useRef } from 'react'
import { useT } from '../../i18n/texts.ts'
import { hasTouchScreen, TEXT_FIELDS } from '../../lib/dom.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../layers/Dialog.tsx'

interface Props {
  open: boolean
  reason?: string
  onAnswer: (discard: boolean) => void
  /** Adds a button that saves the changes before leaving. */
  onSave?: () => void
}

/** The text field that had the focus last. */
let lastField: HTMLElement | undefined
document.addEventListener('focusin', ({ target }) => {
  if (target instanceof HTMLElement && target.matches(TEXT_FIELDS)) lastField = target
})
// Users who have closed the keyboard of their phone by a tap beside the field do not want it back.
document.addEventListener('focusout', ({ target, relatedTarget: next }) => {
  const isBeside = !next || (next instanceof Node && next.contains(target as Node))
  if (target === lastField && isBeside && hasTouchScreen()) lastField = undefined
})

export function UnsavedChangesDialog({ open, reason, onAnswer, onSave }: Props) {
  const t = useT()
  const stays = useRef(false)
  // The kit returns the focus to the button that closes the form, where typed text would be lost.
  useEffect(() => {
    if (!open) return
    stays.current = false
    return () => {
      if (stays.current) lastField?.focus()
    }
  }, [open])
  const stay = () => {
    stays.current = true
    onAnswer(false)
  }
  return (
    <Dialog open={open} title={t('ALERTS.UNSAVED_CHANGES_TITLE')} onClose={stay}>
      <DialogContent>{reason ?? t(onSave ? 'ALERTS.UNSAVED_CHANGES_SAVE' : 'ALERTS.UNSAVED_CHANGES')}</DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.CONTINUE_EDITING')} onClick={stay} autoFocus={!onSave} />
        <BaseActionButton title={t('ALERTS.DISCARD')} onClick={() => onAnswer(true)} />
        {onSave && <BaseActionButton title={t('ALERTS.BTN_SAVE')} onClick={onSave} autoFocus />}
      </DialogActions>
    </Dialog>
  )
}
