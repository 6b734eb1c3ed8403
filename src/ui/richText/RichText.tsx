import { type ReactNode, useCallback, useEffect, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { t, useLanguage } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { TextEditDialog } from '../fields/TextEditDialog.tsx'
import { captionOf } from './captions.ts'
import content from './content.module.css'
import { HiddenPictures } from './HiddenPictures.tsx'
import { type Editor, makeEditor } from './kit.ts'
import { insertPictures, pictureDrop, type UploadPicture } from './pictures.ts'
import css from './RichText.module.css'
import { SafeHtml } from './SafeHtml.tsx'
import { Toolbar } from './Toolbar.tsx'
import type { EditorTool } from './tools.ts'

export interface RichTextProps {
  /** HTML. */
  value?: string | null
  /** Called only for changes by the user, not when the editor reformats the text. */
  onChange?: (html: string) => void
  onBlur?: () => void
  /** Passes the editor to components outside of it that insert text. */
  onInitialized?: (editor: Editor) => void
  disabled?: boolean
  hideToolbar?: boolean
  /**
   * Offers only formats and the given tools. For texts that the server stores as RTF, without pictures, links and
   * tables.
   */
  rtf?: boolean
  /** Offers only the most common formats and the given tools. */
  brief?: boolean
  tools?: readonly EditorTool[]
  /** Without it the editor accepts no pictures. */
  uploadPicture?: UploadPicture
  /** Returns the current text, for a picture that arrives after the editor has closed. Undefined: it was discarded. */
  laterText?: () => string | undefined
  /** Leaves dropped pictures to the surrounding drop zone, like other files. */
  leavesDrops?: boolean
  /** The addresses of pictures from the web that are shown without asking, such as the logo in the user's signature. */
  ownPictures?: ReadonlySet<string>
  placeholder?: string
  autoFocus?: boolean
  minRows?: number
  /** A longer text scrolls. */
  maxRows?: number
  /** Off for mails, which show the size that their recipients see. */
  applyZoomLevel?: boolean
  /** Shown between the toolbar and the text. */
  label?: ReactNode
  'aria-label'?: string
  'aria-labelledby'?: string
}

export function RichText({ disabled, ...props }: RichTextProps) {
  const { minRows = 8, maxRows, applyZoomLevel = true } = props
  const size = { '--minRows': minRows, '--maxRows': maxRows, ...(!applyZoomLevel && { '--zoom': 1 }) } as object
  const language = useLanguage()
  const [isInUse, setInUse] = useState(false)
  return (
    <div
      className={css.editor}
      style={size}
      onFocus={() => setInUse(true)}
      onBlur={({ currentTarget, relatedTarget }) => setInUse(currentTarget.contains(relatedTarget))}
    >
      {disabled ? (
        <>
          {props.label}
          <SafeHtml html={props.value} ownPictures={props.ownPictures} className={css.text} />
        </>
      ) : (
        <EditableText key={language} isInUse={isInUse} {...props} />
      )}
    </div>
  )
}

const noTools: EditorTool[] = []
const noPictures: ReadonlySet<string> = new Set()

interface EditableTextProps extends RichTextProps {
  isInUse: boolean
}

function EditableText({ tools = noTools, rtf, brief, hideToolbar, isInUse, ...props }: EditableTextProps) {
  const { value, uploadPicture, leavesDrops, ownPictures = noPictures } = props
  const { baseUrl = '' } = useUser() ?? {}
  const [editor, setEditor] = useState<Editor>()
  const [captioned, setCaptioned] = useState<HTMLElement>()
  const [hidesPictures, setHidesPictures] = useState(false)
  const latest = useLatest({ ...props, ownPictures, baseUrl })

  const mount = useCallback(
    (place: HTMLElement | null) => {
      if (!place) return
      const { placeholder, autoFocus, onInitialized } = latest.current
      const made: Editor = makeEditor(place, {
        placeholder: placeholder ?? t('COMMON.ENTER_TEXT'),
        onChange: (html) => latest.current.onChange?.(html),
        onFiles: (files) => void insertPictures(made, files, latest.current.uploadPicture),
        laterText: () => {
          const { laterText, value } = latest.current
          return laterText ? laterText() : (value ?? '')
        },
        onCaption: setCaptioned,
        baseUrl: latest.current.baseUrl,
        ownPictures: () => latest.current.ownPictures,
        onHiddenPictures: setHidesPictures,
      })
      made.text.classList.add(content.content!, css.text!)
      for (const name of ['aria-label', 'aria-labelledby'] as const) {
        const text = latest.current[name]
        if (text) made.text.setAttribute(name, text)
      }
      made.text.addEventListener('blur', () => latest.current.onBlur?.())
      made.show(latest.current.value ?? '')
      if (autoFocus) made.focus()
      onInitialized?.(made)
      setEditor(made)
      return made.destroy
    },
    [latest],
  )
  useEffect(() => editor?.show(value ?? ''), [editor, value])
  useEffect(() => editor?.showPictures((address) => ownPictures.has(address)), [editor, ownPictures])

  // Tab leads from the field before into the text, and Shift+Tab from the text to the buttons above it.
  const tabIndex = isInUse ? 0 : -1
  return (
    <>
      {editor && !hideToolbar && (
        <Toolbar
          editor={editor}
          tools={tools}
          rtf={rtf}
          brief={brief}
          uploadPicture={uploadPicture}
          tabIndex={tabIndex}
        />
      )}
      {props.label}
      {hidesPictures && <HiddenPictures tabIndex={tabIndex} onShow={() => editor!.showPictures()} />}
      <div ref={mount} {...(editor && uploadPicture && !leavesDrops && pictureDrop(editor, uploadPicture))} />
      <TextEditDialog
        title={t('EDITOR.CAPTION')}
        value={captioned ? captionOf(captioned) : ''}
        open={!!captioned}
        onClose={() => setCaptioned(undefined)}
        onConfirm={(text) => {
          setCaptioned(undefined)
          editor!.setCaption(captioned!, text)
        }}
      />
      {editor && tools.map(({ title, Watcher }) => Watcher && <Watcher key={title} editor={editor} />)}
    </>
  )
}
