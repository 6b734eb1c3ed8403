import { useTenantNavigate } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { ArrowBackIcon, CloseIcon } from '../look/icons.tsx'
import { useCanGoBack } from '../stack/routes.ts'
import { IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

interface Props {
  /** The target if the visit started on this page. Otherwise the button goes one step back in the history. */
  href: string
  onLeave?: () => void
}

/** The back button before the title of a page. */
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
