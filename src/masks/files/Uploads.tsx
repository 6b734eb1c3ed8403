import type { AttachmentsState } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import css from './Uploads.module.css'

/** The files that are being uploaded, with their progress. */
export function Uploads({ uploading }: Pick<AttachmentsState, 'uploading'>) {
  const t = useT()
  return (
    <ul className={css.uploads}>
      {uploading.map(({ id, name = t('COMMON.LOADING'), isStored }) => (
        <li key={id}>
          <span className={text.ellipsis}>{name}</span>
          {!isStored && <LoadingLine label={name} />}
        </li>
      ))}
    </ul>
  )
}
