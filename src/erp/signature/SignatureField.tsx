import { Signature } from 'lucide-react'
import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useMayEdit } from '../../masks/mask.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'
import { useLockOfValues } from '../document/DocumentFrame.tsx'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { SignaturePicture } from './SignaturePicture.tsx'
import css from './signature.module.css'
import { useSignature } from './useSignature.ts'

// Its code loads with the form, which does not wait for it.
const SignatureDialog = Loadable(lazyImport(() => import('./SignatureDialog.tsx'), 'SignatureDialog'))

function useSignatureField() {
  const { draft } = useDocumentContext()
  const { isReadOnly } = useLockOfValues()
  const mayEdit = useMayEdit()
  const [isOpen, setOpen] = useState(false)
  return {
    signature: useSignature(),
    disabled: !draft || isReadOnly || !mayEdit,
    open: () => setOpen(true),
    dialog: <SignatureDialog open={isOpen} onClose={() => setOpen(false)} />,
  }
}

/** The button in the header of a delivery note. It is green if the note is signed. */
export function SignatureButton() {
  const t = useT()
  const { signature, disabled, open, dialog } = useSignatureField()
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        className={signature ? css.signed : undefined}
        icon={<Signature size={20} strokeWidth={1.75} />}
        tooltip={t('MASK.CREATE_SIGNATURE')}
        disabled={disabled}
        onClick={open}
      />
      {dialog}
    </>
  )
}

/** The signature on the paper tab. A click opens the dialog. */
export function SignatureOnPaper() {
  const t = useT()
  const { signature, disabled, open, dialog } = useSignatureField()
  return (
    <>
      <button type="button" className={css.onPaper} disabled={disabled} onClick={open}>
        {t('COMMON.SIGNATURE')}
        <span className={css.sheet}>{signature && <SignaturePicture signature={signature} />}</span>
      </button>
      {dialog}
    </>
  )
}
