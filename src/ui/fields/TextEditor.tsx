import { Suspense, useId, useRef, useState } from 'react'
import { textToHtml } from '../../lib/text.ts'
import { asHtml, markedAsHtml } from '../richText/emailHtml.ts'
import type { RichTextProps } from '../richText/RichText.tsx'
import { ComingPart } from '../waiting/Coming.tsx'
import { lazyImport, loadInAdvance } from '../waiting/lazy.tsx'
import { type Keeper, keepTyped } from './keepTyped.ts'
import { RequiredMark } from './RequiredMark.tsx'
import css from './TextEditor.module.css'

const RichText = lazyImport(() => import('../richText/RichText.tsx'), 'RichText')
loadInAdvance(RichText.preload)

export interface TextEditorProps extends Omit<RichTextProps, 'aria-labelledby'> {
  /** The name of the form field. The form uses it to check whether the user may edit it. */
  name?: string
  error?: string
  required?: boolean
  /** Shows the tools only while the editor is in use: below the text, so that it does not move. */
  isPlainAtRest?: boolean
  /** The text is always HTML, even if it does not begin with a tag, as in mails. */
  isHtml?: boolean
}

/**
 * Edits a formatted text in a field. Stored texts are plain or HTML, and must be recognisable as such.
 */
export function TextEditor({ isHtml, ...props }: TextEditorProps) {
  const { value, onChange, laterText } = props
  const stored = isHtml
    ? {}
    : {
        value: asHtml(value ?? ''),
        onChange: (html: string) => onChange?.(markedAsHtml(html)),
        laterText:
          laterText &&
          (() => {
            const text = laterText()
            return text && asHtml(text)
          }),
      }
  return <HtmlEditor {...props} {...stored} />
}

function HtmlEditor({ label, error, required, isPlainAtRest, ...editor }: TextEditorProps) {
  const id = useId()
  /** Whether the loading editor has the focus. False once the user has left it; undefined if it never had the focus. */
  const [isAwaited, setAwaited] = useState<boolean>()
  const early = useRef<Keeper>(undefined)
  const leaveEarly = () => {
    setAwaited(false)
    const text = early.current?.take()
    if (text) editor.onChange?.([textToHtml(text), editor.value].filter(Boolean).join('<br>'))
  }
  const isBare = editor.hideToolbar || editor.disabled
  const shownLabel = label && (
    <span id={id} className={css.label}>
      {label} {required && <RequiredMark />}
    </span>
  )
  return (
    <div
      className={css.box}
      data-error={error ? '' : undefined}
      data-disabled={editor.disabled ? '' : undefined}
      data-plain={isPlainAtRest && !isBare ? '' : undefined}
    >
      <Suspense
        fallback={
          <div
            ref={editor.autoFocus ? focus : undefined}
            className={css.loading}
            data-bare={isBare || undefined}
            style={{ '--minRows': editor.minRows ?? 8 } as object}
            aria-busy
            tabIndex={editor.disabled ? undefined : 0}
            onFocus={() => {
              setAwaited(true)
              early.current = keepTyped({ isInField: true })
            }}
            onBlur={leaveEarly}
          >
            {shownLabel}
            <ComingPart />
          </div>
        }
      >
        <RichText
          {...editor}
          autoFocus={isAwaited ?? editor.autoFocus}
          label={shownLabel}
          aria-labelledby={label ? id : undefined}
        />
      </Suspense>
      {error && <span className={css.message}>{error}</span>}
    </div>
  )
}

/** Without scrolling, which would move the fields away from the pointer, and back once the editor is there. */
const focus = (place: HTMLElement | null) => place?.focus({ preventScroll: true })
