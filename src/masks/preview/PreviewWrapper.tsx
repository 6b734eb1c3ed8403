import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { EditIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { SharedFailure } from '../../ui/waiting/FailedAlert.tsx'
import { FailureGroup } from '../../ui/waiting/failures.tsx'
import css from './preview.module.css'
import { useClickAhead } from './useClickAhead.ts'

interface Props extends Omit<PreviewProps, 'entity' | 'ids' | 'person'> {
  /** A text, or the control that edits it. */
  title?: ReactNode
  /** Shown before the title. */
  mark?: ReactNode
  /** A small text above the title. */
  overline?: string
  /** The preview still shows the previous record, which cannot be edited. */
  isOld?: boolean
  children?: ReactNode
}

/** The frame of every preview: the title and the actions above the content. */
export function PreviewWrapper({ title, mark, overline, isOld, onClose, onEdit, children, ...props }: Props) {
  const { onShare, convert, actions, isPartOfPage } = props
  const t = useT()
  const kind = overline && <small className={css.kind}>{overline}</small>
  return (
    <section {...useClickAhead(isOld)} className={css.preview} aria-label={t('COMMON.PREVIEW')} aria-busy={isOld}>
      {isPartOfPage ? (
        title && <h2 className={text.unseen}>{title}</h2>
      ) : (
        <header className={css.head} data-stays={onClose ? undefined : ''}>
          <div className={css.actions} inert={isOld}>
            {onEdit && (
              <BaseActionButton
                icon={<EditIcon size={20} />}
                title={t('MASK.EDIT')}
                className={css.edit}
                onClick={onEdit}
              />
            )}
            {convert && <ConvertButton {...convert} />}
            {actions}
            {onShare && <ActionIconButton action="share" onClick={onShare} />}
          </div>
          {onClose && <CloseButton onClick={onClose} />}
          <div className={css.record} inert={isOld}>
            {mark}
            {typeof title === 'string' ? (
              <h2 className={css.title} title={title}>
                {kind}
                {title}
              </h2>
            ) : (
              <div className={css.named}>
                {kind}
                {title}
              </div>
            )}
          </div>
        </header>
      )}
      <div className={css.body} inert={isOld}>
        <FailureGroup>
          <SharedFailure />
          {children}
        </FailureGroup>
      </div>
    </section>
  )
}
