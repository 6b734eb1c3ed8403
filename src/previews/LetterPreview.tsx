import { useWatch } from 'react-hook-form'
import { useMayEdit } from '../masks/mask.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import type { PreviewProps } from '../ui/screens.tsx'
import { fileInfos, type StoredFile, StoredFiles } from './StoredFiles.tsx'

const ofLetter = { id: null, note: null, fileInfos } as const
const ofTemplate = { id: null, title: null, fileInfos } as const

export const LetterPreview = (props: PreviewProps) => (
  <PreviewForm {...props} ids={props.ids.slice(0, 1)} fields={ofLetter} title="note">
    <LetterFile />
  </PreviewForm>
)

/** Of what letters and documents are made from. */
export const TemplatePreview = (props: PreviewProps) => (
  <PreviewForm {...props} ids={props.ids.slice(0, 1)} fields={ofTemplate} title="title">
    <OwnFile />
  </PreviewForm>
)

const LetterFile = () => <OwnFile canOpenElsewhere={useMayEdit()} />

function OwnFile({ canOpenElsewhere }: { canOpenElsewhere?: boolean }) {
  const record = useWatch() as StoredFile
  return <StoredFiles files={[record]} canOpenElsewhere={canOpenElsewhere} />
}
