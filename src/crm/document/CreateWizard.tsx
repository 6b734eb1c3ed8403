/*
 * Offers the ways to begin a new document and passes the choice to `begin` as a file, a link or a
 * template. Files from the chooser, the drop zone or another screen go through `take`, which
 * checks their number, starts the upload and begins. The link step replaces the choices by local
 * state. Its text is kept in the wizard, so it survives going back and still counts as an unsaved
 * change.
 */
import { FileText, Link, Upload } from 'lucide-react'
import { use, useEffect, useEffectEvent, useState } from 'react'
import { useBinaryTransfer } from '../../core/binaryTransfer.tsx'
import { AttachmentsContext } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { DropZone } from '../../ui/files/DropZone.tsx'
import { asLink, useBeginning } from './beginning.tsx'
import css from './DocumentMask.module.css'

/** The first step of a new document: the user chooses a file, a link or a template. */
export function CreateWizard() {
  const t = useT()
  const { entity, params } = useMask()
  // Only the entity `document` accepts several files at once; this decides the chooser's mode, the
  // button's title and the limit in `take`.
  const isSeveral = entity === 'document'
  const { begin } = useBeginning()
  const attachments = use(AttachmentsContext)
  const { transferData, setTransferData } = useBinaryTransfer()
  const [isLinking, setLinking] = useState(false)
  const [link, setLink] = useState('')
  useUnsavedChangesGuard(!!link.trim())

  const take = (files: readonly File[]) => {
    // An empty selection changes nothing. Where one file is allowed, two dropped files are refused
    // together, not cut to the first.
    if (!files.length || (!isSeveral && files.length > 1)) return
    // The upload is started but not awaited, so `begin` follows at once with the same files.
    void attachments?.uploadFiles(files)
    begin({ kind: 'file', files })
  }
  // Files that were dropped on another screen, which has opened this form.
  const isHanded = params.basedon === 'transfer' && !!transferData
  // An effect event reads the latest `transferData` and `take`, so the effect below does not need
  // them as dependencies.
  const takeHanded = useEffectEvent(() => {
    // Clearing the shared transfer turns `isHanded` false and keeps the files from being taken
    // again later. `transferData` still holds the value of this render, so the next line can read
    // it.
    setTransferData(undefined)
    const files = transferData ?? []
    // Handed files are cut to the first where one is allowed, because `take` would refuse three of
    // them and the user would have to start over.
    take(isSeveral ? files : files.slice(0, 1))
  })
  useEffect(() => {
    if (isHanded) takeHanded()
  }, [isHanded])

  const choose = () => chooseFiles(take, { multiple: isSeveral })
  if (isLinking) return <LinkStep typed={link} onType={setLink} onBack={() => setLinking(false)} />
  return (
    <DropZone className={css.wizard} onFiles={take} onClick={choose}>
      <p>{t('FILE.createFrom.title')}</p>
      <BaseActionButton
        icon={<Upload size={20} aria-hidden />}
        title={t(isSeveral ? 'FILE.createFrom.upload_many' : 'FILE.createFrom.upload')}
        onClick={choose}
      />
      <BaseActionButton
        icon={<Link size={20} aria-hidden />}
        title={t('FILE.createFrom.link')}
        onClick={() => setLinking(true)}
      />
      <BaseActionButton
        icon={<FileText size={20} aria-hidden />}
        title={t('FILE.createFrom.template')}
        onClick={() => begin({ kind: 'template' })}
      />
    </DropZone>
  )
}

interface LinkStepProps {
  typed: string
  onType: (text: string) => void
  onBack: () => void
}

function LinkStep({ typed, onType, onBack }: LinkStepProps) {
  const t = useT()
  const { begin } = useBeginning()
  // Blanks alone count as no link. `go` checks this itself because the Enter key reaches it
  // without the button, which is disabled in that case.
  const link = typed.trim()
  const go = () => link && begin({ kind: 'link', link: asLink(link) })
  return (
    <div className={css.wizard}>
      <p>{t('FILE.createFromLink.title')}</p>
      <LabeledInput
        autoFocus
        className={css.link}
        label={t('FILE.createFromLink.inputLabel')}
        value={typed}
        onChange={({ target }) => onType(target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // Otherwise the next form would receive the key, too.
          event.preventDefault()
          go()
        }}
      />
      <div className={css.steps}>
        <BaseActionButton title={t('FILE.createFromLink.return')} onClick={onBack} />
        <BaseActionButton title={t('FILE.createFromLink.continue')} disabled={!link} onClick={go} />
      </div>
    </div>
  )
}
