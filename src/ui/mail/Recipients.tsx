import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { Chip } from '../look/Chip.tsx'
import text from '../look/text.module.css'
import { MailAddress } from './MailAddress.tsx'
import css from './mail.module.css'

/** The recipients of a mail. Shows the first few, and all of them on request. */
export function Recipients({ addresses }: { addresses: string | null | undefined }) {
  const t = useT()
  const [isUnfolded, unfold] = useState(false)
  const all = addressesIn(addresses)
  const shown = isUnfolded ? all : all.slice(0, SHOWN)
  const hidden = all.length - shown.length
  if (!all.length) return '-'
  return (
    <span className={css.recipients}>
      {shown.map((address, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an address can occur twice
        <Chip key={index} label={address} maxWidth={18}>
          <MailAddress address={address} />
        </Chip>
      ))}
      {hidden > 0 && (
        <button type="button" className={text.link} onClick={() => unfold(true)}>
          +{hidden} {t('FAV_LINKS.MORE')}
        </button>
      )}
    </span>
  )
}
const SHOWN = 3
