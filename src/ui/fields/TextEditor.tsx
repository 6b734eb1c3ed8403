import { Suspense, useId } from 'react'
import type { RichTextProps } from '../richText/RichText.tsx'
import { CenteredLoader } from '../waiting/CenteredLoader.tsx'
import { lazyImport } from '../waiting/lazy.tsx'
import { RequiredMark } from './RequiredMark.tsx'
import css from './TextEditor.module.css'

const RichText = lazyImport(() => import('../richText/RichText.tsx'), 'RichText')

export interface TextEditorProps extends Omit<RichTextProps, 'aria-labelledby'> {
  /** Of the field that it edits, for the rights of the form around. */
  name?: string
  error?: string
  required?: boolean
}

/** Edits texts that are stored as HTML, in the box of a field. The editor's code comes with the first one that is shown. */
export function TextEditor({ label, error, required, ...editor }: TextEditorProps) {
  const id = useId()
  const isBare = editor.hideToolbar || editor.disabled
  const shownLabel = label && (
    <span id={id} className={css.label}>
      {label} {required && <RequiredMark />}
    </span>
  )
  return (
    <div className={css.box} data-error={error ? '' : undefined} data-disabled={editor.disabled ? '' : undefined}>
      <Suspense
        fallback={
          <div
            className={css.loading}
            data-bare={isBare || undefined}
            style={{ '--minRows': editor.minRows ?? 8 } as object}
          >
            {shownLabel}
            <CenteredLoader />
          </div>
        }
      >
        <RichText {...editor} label={shownLabel} aria-labelledby={label ? id : undefined} />
      </Suspense>
      {error && <span className={css.message}>{error}</span>}
    </div>
  )
}
