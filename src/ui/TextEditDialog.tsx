import { useState } from 'react'
import { useT } from '../i18n/texts.ts'
import { BaseActionButton } from './BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from './Dialog.tsx'
import { LabeledInput } from './LabeledInput.tsx'

interface Props {
  title: string
  value: string
  open: boolean
  onClose: () => void
  onConfirm: (value: string) => void
}

/** Changes one text. The caller closes it. */
export function TextEditDialog({ title, value, open, onClose, onConfirm }: Props) {
  return (
    <Dialog open={open} title={title} onClose={onClose}>
      {/* Mounted with each opening, so that it always starts from the caller's text. */}
      <Editor title={title} value={value} onConfirm={onConfirm} />
    </Dialog>
  )
}

function Editor({ title, value, onConfirm }: Pick<Props, 'title' | 'value' | 'onConfirm'>) {
  const t = useT()
  const [text, setText] = useState(value)
  return (
    <>
      <DialogContent>
        <LabeledInput
          aria-label={title}
          autoFocus
          multilineWithDynamicHeight
          minRows={3}
          maxRows={16}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('INPUTS.SAVE')} onClick={() => onConfirm(text)} />
      </DialogActions>
    </>
  )
}
