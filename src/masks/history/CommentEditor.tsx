import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { mentions } from '../../ui/richText/colleagues.tsx'
import { textBuildingBlocks } from '../../ui/richText/TextBuildingBlocks.tsx'
import { TextEditor } from '../../ui/TextEditor.tsx'

const tools = [mentions, textBuildingBlocks]

/** A text to colleagues: they are mentioned by name, and only simple formats are offered. */
export function CommentEditor(props: ComponentProps<typeof TextEditor>) {
  const t = useT()
  return <TextEditor brief tools={tools} aria-label={t('MASK.ADD_COMMENT')} maxRows={10} {...props} />
}
