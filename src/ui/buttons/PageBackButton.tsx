import { useTenantNavigate } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { ArrowBackIcon, CloseIcon } from '../look/icons.tsx'
import { useCanGoBack } from '../stack/routes.ts'
import { IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

interface Props {
  /** Where it leads when the visit began with this page; else one step back. */
  href: string
  onLeave?: () => void
}

/** The way out of a page, before its title. */
export function PageBackButton({ href, onLeave }: Props) {
  const t = useT()
  const navigate = useTenantNavigate()
  const canGoBack = useCanGoBack()
  return (
    <IconButtonWithTooltip
      quiet
      size="large"
      icon={canGoBack ? <ArrowBackIcon size={20} /> : <CloseIcon size={20} />}
      tooltip={t(canGoBack ? 'LOGIN.MFA.BACK' : 'ALERTS.CLOSE')}
      onClick={() => {
        onLeave?.()
        navigate(canGoBack ? -1 : href)
      }}
    />
  )
}
