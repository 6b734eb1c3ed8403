import { Maximize2 } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useDownload } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { webAddress } from '../../lib/webAddress.ts'
import { CloseButton } from '../buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../buttons/iconButtons.tsx'
import { BareDialog } from '../layers/Dialog.tsx'
import { OpenInNewIcon } from '../look/icons.tsx'
import css from './FileFrame.module.css'
import { canBeShown, FileViewer, type ViewedFile, WEB_PAGE } from './FileViewer.tsx'

interface Props {
  file: ViewedFile & {
    downloadUrl?: string | null
    /** The name of the downloaded file, if it differs. */
    saveAs?: string
    /** An address that opens the file in another program. */
    externalUrl?: string | null
  }
  canFillScreen?: boolean
  /** Shown before and after the name. */
  before?: ReactNode
  after?: ReactNode
  /** Shown below the file. */
  children?: ReactNode
}

/** A file viewer with the name of the file and its actions. It can fill the screen. */
export function FileFrame({ file, canFillScreen = true, before, after, children }: Props) {
  const t = useT()
  const download = useDownload()
  const [isFull, setFull] = useState(false)
  const { name, downloadUrl, saveAs = name } = file
  const externalUrl = webAddress(file.externalUrl)
  const close = () => setFull(false)
  const frame = (
    <div className={css.frame}>
      <header className={css.bar}>
        {isFull ? <CloseButton onClick={close} /> : before}
        <span className={css.name} title={name}>
          {name}
        </span>
        <div className={css.tools}>
          {after}
          {!isFull && canFillScreen && canBeShown(file) && (
            <IconButtonWithTooltip
              icon={<Maximize2 size={18} />}
              tooltip={t('COMMON.FULLSCREEN')}
              onClick={() => setFull(true)}
            />
          )}
          {downloadUrl && <ActionIconButton action="download" onClick={() => void download(downloadUrl, saveAs)} />}
          {externalUrl && (
            <IconButtonWithTooltip
              icon={<OpenInNewIcon color="currentColor" />}
              tooltip={t(file.mimeType === WEB_PAGE ? 'MASK.OPEN_LINK' : 'FILES.OPEN_EXTERNALLY')}
              href={externalUrl}
              target="_blank"
              rel="noopener noreferrer"
            />
          )}
        </div>
      </header>
      <div className={css.content}>
        <div className={css.box}>
          <FileViewer {...file} />
        </div>
      </div>
      {children}
    </div>
  )
  if (!isFull) return frame
  return (
    <div className={css.frame}>
      <BareDialog fullScreen open onClose={close} aria-label={name}>
        {frame}
      </BareDialog>
    </div>
  )
}
