import KitModal, { type ModalProps as KitModalProps } from '@mui/material/Modal'
import type { ReactNode } from 'react'
import { layered } from './layers.tsx'
import css from './Modal.module.css'

const LayeredModal = layered<KitModalProps>(KitModal)

export interface ModalProps extends Omit<KitModalProps, 'children'> {
  isFullScreen?: boolean
  children: ReactNode
}

/** Shows any content in the middle of the screen. A click beside it closes it. */
export function Modal({ isFullScreen, children, ...modal }: ModalProps) {
  return (
    <LayeredModal {...modal}>
      <div className={css.content} tabIndex={-1} data-full={isFullScreen ? '' : undefined}>
        {children}
      </div>
    </LayeredModal>
  )
}
