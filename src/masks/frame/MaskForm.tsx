import type { ComponentProps, FormEvent } from 'react'
import { useMask } from '../mask.tsx'
import css from './MaskForm.module.css'

interface Props extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  onSubmit: (event: FormEvent<HTMLFormElement>) => unknown
}

/** A nested form submits only itself. */
export function MaskForm({ onSubmit, className = '', ...props }: Props) {
  const { entity } = useMask()
  return (
    <form
      noValidate
      data-testid={`maskForm maskForm-${entity}`}
      {...props}
      className={`${css.form} ${className}`}
      onKeyDown={(event) => {
        // Enter submits the form while a field has the focus. Sends `focusout` first, because some fields store their
        // text when they are left.
        const { key, target, currentTarget } = event
        if (
          key === 'Enter' &&
          !event.defaultPrevented &&
          target instanceof HTMLInputElement &&
          target.form === currentTarget
        )
          target.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
      }}
      onSubmit={(event) => {
        event.preventDefault()
        event.stopPropagation()
        onSubmit(event)
      }}
    />
  )
}

/** Contains the tabs of a form. */
export function MaskScrollArea(props: ComponentProps<'div'>) {
  const { entity } = useMask()
  return <div id="settingsWrapper" data-testid={`settingsWrapper-${entity}`} {...props} className={css.area} />
}

/** The scrolling content of a tab. */
export const MaskPanel = ({ className = '', ...props }: ComponentProps<'div'>) => (
  <div {...props} className={`${css.panel} ${className}`} />
)
