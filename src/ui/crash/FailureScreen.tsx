import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import button from '../buttons/button.module.css'
import text from '../look/text.module.css'
import css from './FailureScreen.module.css'

/** Replaces the page after a fatal error, with a button to reload. */
export function FailureScreen({ title, children }: { title: string; children?: ReactNode }) {
  const t = useT()
  return (
    <div role="alert" className={css.screen}>
      <h1 className={text.heading3}>{title}</h1>
      {children}
      <button type="button" className={button.primary} onClick={() => location.reload()}>
        {t('APP_CRASH_RELOAD')}
      </button>
    </div>
  )
}
