import type { ComponentProps, ReactNode } from 'react'
import { ButtonOrLink } from '../ui/buttons/link.tsx'
import css from './PickerFooterBar.module.css'

/** The bar below a picker for further actions. */
export const PickerFooterBar = ({ children }: { children: ReactNode }) => <div className={css.bar}>{children}</div>

interface ButtonProps extends Pick<ComponentProps<'a'>, 'href' | 'onClick' | 'children'> {
  startIcon?: ReactNode
}

export const PickerFooterButton = ({ startIcon, children, ...button }: ButtonProps) => (
  <ButtonOrLink {...button} className={css.button}>
    {startIcon}
    {children}
  </ButtonOrLink>
)
