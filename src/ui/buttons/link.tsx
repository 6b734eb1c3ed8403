import type { ComponentProps } from 'react'
import { TenantLink } from '../../core/tenant.tsx'

const OUTSIDE = /^(\/\/|https?:|tel:|mailto:)/

const isOutside = (target: string) => OUTSIDE.test(target)

interface Props extends Omit<ComponentProps<'a'>, 'href'> {
  href?: string
  type?: 'button' | 'submit' | 'reset'
  disabled?: boolean
}

/** A button that becomes a link when it leads somewhere: inside the application in the active tenant, plainly outside it. */
export function ButtonOrLink({ href, disabled, type = 'button', ...props }: Props) {
  if (!href) return <button type={type} disabled={disabled} {...(props as ComponentProps<'button'>)} />
  // A link that leads nowhere is how a disabled one is written.
  if (disabled) return <a role="link" aria-disabled="true" {...props} onClick={undefined} />
  return isOutside(href) ? <a href={href} {...props} /> : <TenantLink to={href} {...props} />
}
