import { Mail } from 'lucide-react'
import { DateTime } from 'luxon'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import { Avatar } from '../../ui/look/Avatar.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import css from './BirthdayList.module.css'
import type { Birthdays } from './birthdays.ts'

/** The next birthdays, with buttons to contact the person. */
export function BirthdayList({ birthdays }: { birthdays: Birthdays }) {
  const t = useT()
  const locale = useLanguage()
  const call = useCall()
  const today = DateTime.fromISO(useToday())
  const titleOf = (day: string) => {
    const date = DateTime.fromISO(day).setLocale(locale)
    const near = date.hasSame(today, 'day')
      ? t('COMMON.TODAY')
      : date.hasSame(today.plus({ days: 1 }), 'day') && t('COMMON.TOMORROW')
    return [near, date.toFormat('cccc'), date.toFormat('d.M.yyyy')].filter(Boolean).join(', ')
  }
  return (
    <div className={css.list}>
      {birthdays.map(({ day, people }) => (
        <section key={day}>
          <TitledDivider title={titleOf(day)} horizontalPadding />
          <ul>
            {people.map(({ id, name, phone, eMail, callee }) => (
              <li key={id}>
                {callee.user ? <UserAvatar userId={callee.user.id} /> : <Avatar placeholder />}
                <span title={name}>{name}</span>
                <ActionIconButton
                  action="call"
                  disabled={!phone}
                  disableReason={t('CALL_DIALOG.NONE_AVAILABLE')}
                  onClick={() => call({ ...callee, number: phone ?? undefined })}
                />
                <IconButtonWithTooltip
                  icon={<Mail size={20} />}
                  tooltip={t('COMMON.EMAIL')}
                  disabled={!eMail}
                  disableReason={t('COMMON.NO_EMAIL')}
                  {...(eMail && { href: `mailto:${eMail}`, target: '_blank', rel: 'noopener' })}
                />
              </li>
            ))}
          </ul>
        </section>
      ))}
    </div>
  )
}
