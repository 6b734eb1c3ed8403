/*
 * Pairs a small HTML editor for the subject, without a toolbar, with a button that receives the
 * editor instance and the type of text marks to offer.
 */
import { useState } from 'react'
import { TextEditorField } from '../../masks/fields/TextEditorField.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import type { Editor } from '../../ui/richText/kit.ts'
import { TextmarkPickerButton } from '../../ui/richText/TextmarkList.tsx'
import type { TextmarkType } from '../../ui/richText/textmarks.ts'
import css from './EmailTemplateMask.module.css'

/** A subject field with a button to insert text marks. */
export function TextmarkSubjectInput({ name, type }: { name: string; type: TextmarkType }) {
  // Undefined until the editor reports itself. Being state and not a ref, it renders the button
  // again once the editor exists.
  const [editor, setEditor] = useState<Editor>()
  return (
    <div className={`${css.subject} ${layoutClass('long')}`}>
      <TextEditorField
        name={name}
        label="COMMON.SUBJECT"
        isHtml
        hideToolbar
        placeholder=""
        minRows={1}
        maxRows={4}
        onInitialized={setEditor}
      />
      <TextmarkPickerButton type={type} editor={editor} />
    </div>
  )
}
