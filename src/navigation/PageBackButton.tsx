/*
 * Offers a way out of a page that works even without a previous page. One flag, `canGoBack`, picks
 * the icon, the tooltip and the target together, so an arrow always steps back and a cross always
 * opens `href`.
 */
import { useTenantNavigate } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import { ArrowBackIcon, CloseIcon } from '../ui/icons.tsx'
import { useCanGoBack } from '../ui/stack/routes.ts'

/** One step back, or to `href` where the visit began with this page. */
export function PageBackButton({ href }: { href: string }) {
  const t = useT()
  const navigate = useTenantNavigate()
  const canGoBack = useCanGoBack()
  return (
    <IconButtonWithTooltip
      quiet
      size="large"
      icon={canGoBack ? <ArrowBackIcon size={20} /> : <CloseIcon size={20} />}
      tooltip={t(canGoBack ? 'LOGIN.MFA.BACK' : 'ALERTS.CLOSE')}
      onClick={() => (canGoBack ? navigate(-1) : navigate(href))}
    />
  )
}
