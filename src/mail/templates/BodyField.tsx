/*
 * Provides the shared HTML text field for the template and signature forms: it binds the editor to
 * the given form name, chooses its tools by text mark type and adds the upload of inline pictures.
 */
import { useUploadInlinePicture } from '../../data/inlinePictures.ts'
import { TextEditorField, type TextEditorFieldProps } from '../../masks/fields/TextEditorField.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { textmarks } from '../../ui/richText/TextmarkList.tsx'
import type { TextmarkType } from '../../ui/richText/textmarks.ts'

/**
 * Built once at module load, so each render hands over the same arrays. With `document` the editor
 * gets no extra tools.
 */
const tools = {
  email: [textBuildingBlocks, textmarks('email')],
  erp: [textBuildingBlocks, textmarks('erp')],
  document: [],
}

interface Props extends Pick<TextEditorFieldProps, 'ownPictures'> {
  name: string
  type?: TextmarkType
}

/** The text of a template or signature, with a tool to insert text marks. */
export const BodyField = ({ name, type = 'email', ownPictures }: Props) => (
  <TextEditorField
    name={name}
    isHtml
    ownPictures={ownPictures}
    label="COMMON.BODY"
    minRows={14}
    applyZoomLevel={false}
    tools={tools[type]}
    uploadPicture={useUploadInlinePicture()}
  />
)
