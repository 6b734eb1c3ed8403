import type { ReactNode } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { useTenantNavigate } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import { useListPageHeaderSlot } from '../tables/view/listPageHeaderSlot.tsx'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import { ArrowBackIcon, CloseIcon } from '../ui/icons.tsx'
import text from '../ui/text.module.css'
import css from './ListPageFrame.module.css'

interface Props {
  title: string
  /** Without it there is no way out. */
  backAction?: 'back' | 'close'
  /** Where "close" leads. */
  closeUrl: string
  entity: string
  analyticsEntryPoint?: string
  children?: ReactNode
}

export function ListPageFrame({ title, backAction, closeUrl, entity, analyticsEntryPoint, children }: Props) {
  const t = useT()
  const navigate = useTenantNavigate()
  const leave = () => {
    trackEvent('CloseList', { name: entity, entryPoint: analyticsEntryPoint })
    if (backAction === 'back') navigate(-1)
    else navigate(closeUrl)
  }
  return (
    <div className={css.page} data-test-id="list-page-wrapper">
      <header className={css.head}>
        {backAction && (
          <IconButtonWithTooltip
            size="large"
            icon={backAction === 'back' ? <ArrowBackIcon /> : <CloseIcon />}
            tooltip={t(backAction === 'back' ? 'LOGIN.MFA.BACK' : 'ALERTS.CLOSE')}
            onClick={leave}
          />
        )}
        <h1 className={`${text.heading3} ${text.ellipsis}`}>{title}</h1>
        <div className={css.slot}>{useListPageHeaderSlot()}</div>
      </header>
      <div className={css.body}>{children}</div>
    </div>
  )
}
