import { Globe, type LucideIcon, Mail, MapPin, Phone } from 'lucide-react'
import type { MouseEventHandler, ReactNode } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import css from './infoPanel.module.css'

const ways = {
  phone: { name: 'FILE_CONTACTS.PHONE', Icon: Phone },
  mail: { name: 'FILE_CONTACTS.EMAIL', Icon: Mail },
  web: { name: 'FILE_CONTACTS.WEBSITE', Icon: Globe },
  address: { name: 'FILE_CONTACTS.ADDRESS', Icon: MapPin },
} as const satisfies Record<string, { name: TextKey; Icon: LucideIcon }>

interface Props {
  way: keyof typeof ways
  children?: ReactNode
  /** Without a target the text is only shown. */
  href?: string
  onClick?: MouseEventHandler
}

/** A way to reach someone, one line each. The icon replaces the label. */
export function Reach({ way, children, href, onClick }: Props) {
  const t = useT()
  if (!children) return null
  const { name, Icon } = ways[way]
  const content = (
    <>
      <Icon size={16} role="img" aria-label={t(name)} />
      <span>{children}</span>
    </>
  )
  if (!href && !onClick) return <p className={css.reach}>{content}</p>
  return (
    <ButtonOrLink
      className={css.reach}
      title={t(name)}
      href={href}
      {...(href?.startsWith('http') && { target: '_blank', rel: 'noopener noreferrer' })}
      onClick={onClick}
    >
      {content}
    </ButtonOrLink>
  )
}
