import { useMemo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { MailFrame } from '../../ui/mail/MailFrame.tsx'
import { beginningOf } from '../templater/emailText.ts'
import css from './EmailTab.module.css'
import { withShownPictures } from './embeddedPictures.ts'

/** The quoted mail below the text, if it is too long to be edited. */
export function QuotedMail() {
  const t = useT()
  const html: string = useWatch({ name: 'longQuote' }) ?? ''
  const { data } = useMask()
  const [isWhole, showWhole] = useState(false)
  const shown = useMemo(() => (isWhole ? html : beginningOf(html)), [isWhole, html])
  if (!html) return null
  return (
    <section className={css.quote} aria-label={t('EMAIL.QUOTED_MAIL')}>
      <MailFrame html={withShownPictures(shown, data?.embeddedPictures)} />
      {!isWhole && <BaseActionButton title={t('EMAIL.SHOW_WHOLE_QUOTE')} onClick={() => showWhole(true)} />}
    </section>
  )
}
