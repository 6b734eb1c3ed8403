import { HandCoins } from 'lucide-react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import css from './ReferralBanner.module.css'

/** Invites satisfied users to recommend the program by e-mail to its vendor. */
export function ReferralBanner({ address }: { address: string }) {
  const t = useT()
  const userName = useUser()?.displayName
  const subject = encodeURIComponent(t('REFERRAL_EMAIL_SUBJECT'))
  const body = encodeURIComponent(t('REFERRAL_EMAIL_BODY', { userName }))
  return (
    <aside className={css.banner} data-theme="light">
      <HandCoins size={70} strokeWidth={1} aria-hidden />
      <div>
        <h2 className={text.heading4}>{t('REFERRAL_BANNER_TITLE')}</h2>
        <p>{t('REFERRAL_BANNER_DESCRIPTION')}</p>
        <a className={css.action} href={`mailto:${address}?subject=${subject}&body=${body}`}>
          {t('REFERRAL_BANNER_CTA')}
        </a>
      </div>
    </aside>
  )
}
