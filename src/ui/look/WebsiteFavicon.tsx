import { useState } from 'react'
import { deployment } from '../../core/deployment.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { NameAvatar } from './NameAvatar.tsx'
import css from './WebsiteFavicon.module.css'

interface Props {
  website?: string | null
  /** Its first letter replaces a missing icon, which otherwise leaves no gap. All icons then have the same frame. */
  name?: string | null
}

/** The icon of a company's website. */
export function WebsiteFavicon({ website, name }: Props) {
  const [missing, setMissing] = useState<string>()
  const isPhone = !useIsScreenFrom('sm')
  const service = deployment.faviconService
  if (!website || !service || missing === website)
    return (
      name &&
      (isPhone ? <NameAvatar name={name} /> : <span className={css.frame} data-letter={name.trim()[0]} aria-hidden />)
    )
  const address = new URL(service)
  address.searchParams.set('domain', website)
  const icon = (
    <img className={css.icon} src={address.href} alt="Favicon" loading="lazy" onError={() => setMissing(website)} />
  )
  return name ? <span className={css.frame}>{icon}</span> : icon
}
