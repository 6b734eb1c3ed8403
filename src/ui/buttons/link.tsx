import type { ComponentProps } from 'react'
import { TenantLink } from '../../core/tenant.tsx'

const OUTSIDE = /^(\/\/|https?:|tel:|mailto:)/

const isOutside = (target: string) => OUTSIDE.test(target)

interface Props extends Omit<ComponentProps<'a'>, 'href'> {
  href?: string
  type?: 'button' | 'submit' | 'reset'
  disabled?: boolean
}

/** A button, or a link if it has an `href`. Paths inside the application open in the active tenant. */
export function ButtonOrLink({ href, disabled, type = 'button', ...props }: Props) {
  if (!href) return <button type={type} disabled={disabled} {...(props as ComponentProps<'button'>)} />
  // A link without an `href` is the accessible way to show a disabled link.
  if (disabled) return <a role="link" aria-disabled="true" {...props} onClick={undefined} />
  return isOutside(href) ? <a href={href} {...props} /> : <TenantLink to={href} {...props} />
}
