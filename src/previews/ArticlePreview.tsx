import { useWatch } from 'react-hook-form'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import { usePermissions } from '../data/permissions.ts'
import { formatNumber } from '../i18n/numbers.ts'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { StoredText } from '../masks/preview/StoredText.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import type { DataShape } from '../model/fields.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const file = { id: null, fileInfos } as const
const fields = {
  id: null,
  name: null,
  number: null,
  unit: { id: null, name: null },
  longtext: null,
  entryPrice: null,
  standardImageId: null,
  articleDocumentList: [{ file, articleImage: file }],
} as const satisfies DataShape<'article'>

const { InfoField } = fieldsOf(fields)

/** The pictures and documents of an article above its most important fields. */
export function ArticlePreview({ onEdit, ...props }: PreviewProps) {
  const mayEdit = usePermissions().permissions.article.canEdit()
  const { isInaccessible } = useInaccessibleFields()
  return (
    <PreviewForm {...props} showsOne onEdit={mayEdit ? onEdit : undefined} fields={fields} title="name" isTitleFixed>
      <Files />
      <InfoCards columns={3}>
        <InfoField name="number" label="COMMON.NUMBER" />
        <InfoField name="unit" label="FIELDS.unit" text={(unit) => unit?.name} />
        {!isInaccessible('article', 'entryPrice') && (
          <InfoField name="entryPrice" label="FIELDS.ENTRY_PRICE" text={(price) => formatNumber(price)} />
        )}
        <InfoField
          name="longtext"
          label="FIELDS.longtext"
          layout="full"
          text={(text) => text && <StoredText value={text} />}
        />
      </InfoCards>
    </PreviewForm>
  )
}

function Files() {
  const [files, first] = useWatch({ name: ['articleDocumentList', 'standardImageId'] })
  const isFirst = ({ id }: StoredFile) => Number(!!first && String(id) === String(first))
  const ordered: StoredFile[] = (files ?? []).toSorted((a: StoredFile, b: StoredFile) => isFirst(b) - isFirst(a))
  return ordered.length > 0 && <StoredFiles files={ordered} />
}
