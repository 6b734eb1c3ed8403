import { type ReactNode, useId } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { CloseButton } from '../buttons/CloseButton.tsx'
import text from '../look/text.module.css'
import css from './BottomSheet.module.css'
import { Modal, type ModalProps } from './Modal.tsx'

export interface BottomSheetProps extends Omit<ModalProps, 'children' | 'onClose'> {
  header: ReactNode
  body: ReactNode
  footer?: ReactNode
  onClose: () => void
}

/** A card over the page with a title, a text and buttons below. */
export function BottomSheet({ header, body, footer, onClose, ...modal }: BottomSheetProps) {
  const id = useId()
  return (
    <Modal {...modal} onClose={onClose}>
      <div className={css.sheet} role="dialog" aria-modal aria-labelledby={id}>
        <header className={css.head}>
          <h2 id={id} className={text.heading4}>
            {header}
          </h2>
          <CloseButton hideTooltip onClick={onClose} />
        </header>
        <div className={css.body}>{body}</div>
        {footer && <footer className={css.foot}>{footer}</footer>}
      </div>
    </Modal>
  )
}

interface AlertSheetProps extends Omit<BottomSheetProps, 'footer' | 'onClose'> {
  cancel: () => void
}

/** A sheet with a message and an "OK" button. */
export function AlertSheet({ cancel, ...sheet }: AlertSheetProps) {
  const t = useT()
  return (
    <BottomSheet {...sheet} onClose={cancel} footer={<BaseActionButton title={t('ALERTS.OK')} onClick={cancel} />} />
  )
}
