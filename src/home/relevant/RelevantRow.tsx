import type { ReactNode } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import { useScreens } from '../../ui/screens/screens.tsx'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { NotLoaded } from '../../ui/waiting/FailedAlert.tsx'

interface Answer {
  pending: boolean
  failed: boolean
  refetch: () => unknown
}

interface Props {
  label: TextKey
  of: Answer
  children: ReactNode
}

/** A line of the widget. A failed request must not look like an empty result. */
export function RelevantRow({ label, of: { pending, failed, refetch }, children }: Props) {
  const t = useT()
  return (
    <>
      <dt>{t(label)}</dt>
      <dd>{failed ? <NotLoaded onTryAgain={refetch} /> : pending ? <ComingValue /> : children}</dd>
    </>
  )
}

interface ValueProps {
  href?: string
  /** Shows the value without emphasis, because there is nothing to do. */
  isNone?: boolean
  onClick?: (event: { currentTarget: HTMLElement }) => void
  children: ReactNode
}

/** A value that links to a page, if that page exists. */
export function Value({ href, isNone, onClick, children }: ValueProps) {
  const { hasScreen } = useScreens()
  const leadsOn = onClick || (href && hasScreen(href.split('?', 1)[0]!))
  if (!leadsOn) return <span>{children}</span>
  return (
    // A middle click opens the link, too, but is no "click" event.
    <ButtonOrLink href={href} onClick={onClick} onAuxClick={href ? onClick : undefined} data-none={isNone || undefined}>
      {children}
    </ButtonOrLink>
  )
}

interface CountProps {
  label: TextKey
  of: Answer & { total: number }
  href: string
  unit?: TextKey
}

export function CountRow({ label, of: answer, href, unit = 'COMMON.OPEN' }: CountProps) {
  const t = useT()
  const { total } = answer
  return (
    <RelevantRow label={label} of={answer}>
      <Value href={href} isNone={!total}>
        {total ? `${total} ${t(unit)}` : t('COMMON.NONE_AVAILABLE')}
      </Value>
    </RelevantRow>
  )
}
