import type { ComponentProps } from 'react'
import { useUploadInlinePicture } from '../../data/inlinePictures.ts'
import { useT } from '../../i18n/texts.ts'
import { TextEditor } from '../../ui/fields/TextEditor.tsx'
import { mentions } from '../../ui/richText/colleagues.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { useMaskKind } from '../mask.tsx'

const tools = [mentions, textBuildingBlocks]

/** An editor for comments. It offers mentions of colleagues and simple formats, and for tickets also pictures. */
export function CommentEditor(props: ComponentProps<typeof TextEditor>) {
  const t = useT()
  const uploadPicture = useUploadInlinePicture()
  const takesPictures = useMaskKind().entity === 'ticket'
  return (
    <TextEditor
      isHtml
      brief
      tools={tools}
      uploadPicture={takesPictures ? uploadPicture : undefined}
      aria-label={t('MASK.ADD_COMMENT')}
      maxRows={10}
      {...props}
    />
  )
}
