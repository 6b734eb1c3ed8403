import { Globe } from 'lucide-react'
import { useState } from 'react'
import { deployment } from '../../core/deployment.ts'
import css from './WebsiteFavicon.module.css'

/** The icon of a company's website. */
export function WebsiteFavicon({ website }: { website?: string | null }) {
  const [missing, setMissing] = useState<string>()
  const service = deployment.faviconService
  if (!website || !service || missing === website) return <Globe className={css.icon} aria-hidden />
  const address = new URL(service)
  address.searchParams.set('domain', website)
  return (
    <img className={css.icon} src={address.href} alt="Favicon" loading="lazy" onError={() => setMissing(website)} />
  )
}
