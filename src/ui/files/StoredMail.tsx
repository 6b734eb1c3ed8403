import { type ComponentType, useEffect, useEffectEvent, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { useHttpClient } from '../../core/userHttp.ts'
import { downloadFile } from '../../data/files.tsx'
import { formatFileSize } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../buttons/iconButtons.tsx'
import { ArrowBackIcon } from '../look/icons.tsx'
import text from '../look/text.module.css'
import { MailFrame } from '../mail/MailFrame.tsx'
import { Recipients } from '../mail/Recipients.tsx'
import { ComingPart } from '../waiting/Coming.tsx'
import type { ViewedFile } from './FileViewer.tsx'
import css from './StoredMail.module.css'

/** The content of a mail file, as the server has extracted it. */
interface Mail {
  Body?: string | null
  Subject?: string | null
  Sender?: string | null
  To?: string[] | null
  CC?: string[] | null
  Attachements?: AttachedFile[] | null
}

interface AttachedFile {
  FileEntityFilename: string
  PreviewMimeType?: string | null
  /** Both addresses are relative to the server's API, one with a leading slash. */
  DownloadUrl: string
  DownloadUrlForPreview?: string | null
  FileSize?: number | null
}

interface Props {
  /** The address of the mail on the server. */
  address: string
  /** An object URL of the mail. */
  url: string
  onError: () => void
  /** Shows the attachments. */
  Viewer: ComponentType<ViewedFile>
}

/** Shows a mail that is stored as a file, with its attachments. */
export function StoredMail({ address, url, onError, Viewer }: Props) {
  const t = useT()
  const client = useHttpClient()
  const [mail, setMail] = useState<Mail>()
  const [opened, open] = useState<AttachedFile>()
  const onFailure = useEffectEvent(onError)
  useEffect(() => {
    let isClosed = false
    const read = async () => (await fetch(url)).json() as Promise<Mail>
    read().then(
      (mail) => isClosed || setMail(mail),
      () => isClosed || onFailure(),
    )
    return () => {
      isClosed = true
    }
  }, [url])
  if (!mail) return <ComingPart />

  const api = `${address.split('/api/')[0]}/api/`
  if (opened) {
    const { FileEntityFilename: name, PreviewMimeType, DownloadUrl, DownloadUrlForPreview } = opened
    const download = () =>
      downloadFile(api + DownloadUrl.replace(/^\//, ''), name, client).catch((error: Error) =>
        notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error }),
      )
    return (
      <div className={css.mail}>
        <header className={css.bar}>
          <IconButtonWithTooltip
            quiet
            icon={<ArrowBackIcon size={20} />}
            tooltip={t('LOGIN.MFA.BACK')}
            onClick={() => open(undefined)}
          />
          <span className={`${text.ellipsis} ${css.name}`}>{name}</span>
          <ActionIconButton action="download" onClick={() => void download()} />
        </header>
        <div className={css.file}>
          <Viewer name={name} url={DownloadUrlForPreview && api + DownloadUrlForPreview} mimeType={PreviewMimeType} />
        </div>
      </div>
    )
  }
  const { Subject, Sender, To, CC, Body, Attachements } = mail
  return (
    <div className={css.mail}>
      <dl className={css.head}>
        <dt>{t('MASK.SENDER')}</dt>
        <dd>{Sender}</dd>
        <dt>{t('MASK.TO')}</dt>
        <dd>
          <Recipients addresses={To?.join(';')} />
        </dd>
        {!!CC?.length && (
          <>
            <dt>{t('MASK.CC')}</dt>
            <dd>
              <Recipients addresses={CC.join(';')} />
            </dd>
          </>
        )}
        <dt>{t('COMMON.SUBJECT')}</dt>
        <dd>{Subject}</dd>
      </dl>
      <MailFrame html={Body} />
      {!!Attachements?.length && (
        <ul className={css.files} aria-label={t('MASK.ATTACHMENTS')}>
          {Attachements.map((file, index) => (
            <li key={index}>
              <BaseActionButton onClick={() => open(file)} title={file.FileEntityFilename}>
                <span className={text.muted}>{formatFileSize(file.FileSize)}</span>
              </BaseActionButton>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}
