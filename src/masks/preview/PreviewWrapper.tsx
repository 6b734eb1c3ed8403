import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import css from './preview.module.css'

interface Props extends Omit<PreviewProps, 'entity' | 'ids' | 'person'> {
  /** A text, or the control that edits it. */
  title?: ReactNode
  /** Stands before the title. */
  mark?: ReactNode
  /** Stands small above a title that is a text. */
  overline?: string
  /** What is shown is not yet what was asked for: one can read and close it, nothing else. */
  isOld?: boolean
  children?: ReactNode
}

/** The frame of every preview: how it is called and what can be done with it, above what it shows. */
export function PreviewWrapper({ title, mark, overline, isOld, onClose, onEdit, children, ...props }: Props) {
  const { onShare, convert, actions } = props
  const t = useT()
  return (
    <section className={css.preview} aria-label={t('COMMON.PREVIEW')} aria-busy={isOld}>
      <header className={css.head} data-stays={onClose ? undefined : ''}>
        {onClose && <CloseButton onClick={onClose} />}
        <div className={css.record} inert={isOld}>
          {mark}
          {typeof title === 'string' ? (
            <h2 className={css.title} title={title}>
              {overline && <small>{overline}</small>}
              {title}
            </h2>
          ) : (
            title
          )}
          {actions}
          {onShare && <ActionIconButton action="share" onClick={onShare} />}
          {onEdit && <ActionIconButton action="edit" onClick={onEdit} />}
          {convert && <ConvertButton {...convert} />}
        </div>
      </header>
      <div className={css.body} inert={isOld}>
        {children}
      </div>
    </section>
  )
}
