import { useWatch } from 'react-hook-form'
import { fileInfos, type StoredFile, StoredFiles } from '../masks/files/StoredFiles.tsx'
import { useMayEdit } from '../masks/mask.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import type { PreviewProps } from '../ui/screens.tsx'

const fields = { id: null, note: null, fileInfos } as const

export const LetterPreview = (props: PreviewProps) => (
  <PreviewForm {...props} ids={props.ids.slice(0, 1)} fields={fields} title="note">
    <LetterFile />
  </PreviewForm>
)

const LetterFile = () => <StoredFiles files={[useWatch() as StoredFile]} canOpenElsewhere={useMayEdit()} />
