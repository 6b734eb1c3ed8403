import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useThemeMode } from '../../../ui/look/theme.tsx'
import { ComingPart } from '../../../ui/waiting/Coming.tsx'
import css from './PdfEditorPage.module.css'

/** The functions that the embedded PDF viewer provides. */
export interface PdfEditor {
  open: (file: { url: string }) => Promise<void>
  /** Returns the file with all annotations. */
  downloadOrSave: () => Promise<{ blob: Blob }>
}

interface Props {
  url: string
  /** Accepts no annotations, because the file is being saved. */
  isClosed: boolean
  onOpen: (editor: PdfEditor) => void
  onError: () => void
}

const PAGE = '/assets/pdf-viewer/web/viewer.html?version=1.0'

export function PdfViewerFrame({ url, isClosed, ...props }: Props) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [editor, setEditor] = useState<PdfEditor>()
  const { value: mode } = useThemeMode()

  useEffect(() => {
    const search = setInterval(() => {
      const found = (frame.current?.contentWindow as { application?: PdfEditor } | null | undefined)?.application
      if (!found) return
      clearInterval(search)
      setEditor(found)
    }, 100)
    return () => clearInterval(search)
  }, [])

  useEffect(() => {
    const classes = editor && frame.current?.contentDocument?.documentElement.classList
    if (!classes || mode === 'auto') return
    classes.remove('is-light', 'is-dark')
    classes.add(`is-${mode}`)
  }, [editor, mode])

  const onOpen = useEffectEvent(props.onOpen)
  const onError = useEffectEvent(props.onError)
  useEffect(() => {
    editor?.open({ url }).then(
      () => onOpen(editor),
      () => onError(),
    )
  }, [editor, url])
  return (
    <div className={css.viewer}>
      <iframe ref={frame} className={css.frame} inert={isClosed} title="PDF Editor" src={PAGE} />
      {!editor && (
        <div className={css.coming}>
          <ComingPart />
        </div>
      )}
    </div>
  )
}
