/*
 * Shows the text of a reusable text block under its fixed name, with a text section created from
 * the same field shape that PreviewForm gets.
 */
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import type { DataShape } from '../model/fields.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const fields = { id: null, name: null, text: null } as const satisfies DataShape<'textBuildingBlock'>

const { PreviewTextSection } = fieldsOf(fields)

export const TextBuildingBlockPreview = (props: PreviewProps) => (
  <PreviewForm {...props} showsOne fields={fields} title="name" isTitleFixed>
    <PreviewTextSection name="text" />
  </PreviewForm>
)
