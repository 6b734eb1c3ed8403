import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { MailFrame } from '../../ui/mail/MailFrame.tsx'
import css from './EmailTab.module.css'
import { withShownPictures } from './embeddedPictures.ts'

/** How much of a long mail is shown at first. Drawing all of it would block the page while the user types. */
const BEGINNING = 50_000

/** The quoted mail below the text, if it is too long to be edited. */
export function QuotedMail() {
  const t = useT()
  const html: string = useWatch({ name: 'longQuote' }) ?? ''
  const { data } = useMask()
  const [isWhole, showWhole] = useState(false)
  if (!html) return null
  const shown = isWhole ? html : html.slice(0, BEGINNING).replace(/<[^>]*$/, '')
  return (
    <section className={css.quote} aria-label={t('EMAIL.QUOTED_MAIL')}>
      <MailFrame html={withShownPictures(shown, data?.embeddedPictures)} />
      {!isWhole && <BaseActionButton title={t('EMAIL.SHOW_WHOLE_QUOTE')} onClick={() => showWhole(true)} />}
    </section>
  )
}
