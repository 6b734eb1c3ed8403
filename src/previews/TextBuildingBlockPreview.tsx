import { PreviewTextSection } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const fields = { id: null, name: null, text: null } as const

export const TextBuildingBlockPreview = (props: PreviewProps) => (
  <PreviewForm {...props} ids={props.ids.slice(0, 1)} fields={fields} title="name" isTitleFixed>
    <PreviewTextSection name="text" />
  </PreviewForm>
)
