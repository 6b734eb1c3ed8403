import { closeNotice, notify } from '../../core/notify.ts'
import { TenantLink, useTenant } from '../../core/tenant.tsx'
import type { Attachment } from '../../data/files.tsx'
import { useDataMutation } from '../../data/save.ts'
import { useT } from '../../i18n/texts.ts'
import { splitFileName } from '../../lib/files.ts'
import button from '../../ui/buttons/button.module.css'
import { maskPath } from '../../ui/screens/openMask.tsx'

export interface DocumentSource {
  /** The server's name for the record that contains the files. */
  origin: 'E_MAIL_ATTACHEMENT' | 'DOCUMENT' | 'LETTER'
  /** The fields that link the documents to companies, people and projects. */
  about?: object
}

/** Creates a document from a stored file. */
export function useConvertToDocument({ origin, about }: Partial<DocumentSource> = {}) {
  const t = useT()
  const { activeTenant } = useTenant()
  const [copyFile] = useDataMutation({
    untyped: true,
    entity: 'tempFile',
    responseData: { id: null },
    wrapInput: false,
  })
  const [saveDocument] = useDataMutation({ entity: 'document', responseData: { id: null } })
  return async ({ id, fileName }: Attachment) => {
    const { saved: copy } = await copyFile({ type: origin, id: String(id) })
    if (!copy) return
    const { saved: document } = await saveDocument(
      { note: splitFileName(fileName).name, ...about },
      { relations: { fileContent: { tempFileId: copy.id } } },
    )
    if (!document) return
    const path = maskPath('/more/entity/document', { entity: 'document', id: document.id })
    notify({
      text: t('ATTACHMENTS.DOCUMENT_CONVERTED'),
      variant: 'success',
      action: (key) => (
        <TenantLink
          className={button.text}
          to={path}
          tenant={activeTenant}
          target="_blank"
          rel="noopener"
          onClick={() => closeNotice(key)}
        >
          {t('ATTACHMENTS.OPEN')}
        </TenantLink>
      ),
    })
  }
}
