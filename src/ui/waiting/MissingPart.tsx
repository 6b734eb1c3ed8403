import { useEffect, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import button from '../buttons/button.module.css'
import { useHasUnsavedInput } from '../stack/leaving.ts'
import { ComingPart } from './Coming.tsx'
import css from './MissingPart.module.css'
import { isPageStyled, mayReload, reloadForNewCode } from './missingCode.ts'

/**
 * Replaces a part of the page whose code could not be loaded; the other parts stay usable. If a newer build is the
 * probable cause, the page reloads as soon as there are no unsaved changes.
 */
export function MissingPart({ onTryAgain }: { onTryAgain: () => void }) {
  const t = useT()
  const [mayHelp, setMayHelp] = useState(mayReload)
  const isReloading = !useHasUnsavedInput() && mayHelp
  useEffect(() => {
    if (!isReloading) return
    let isShown = true
    void reloadForNewCode(() => isShown).then(() => isShown && setMayHelp(false))
    return () => {
      isShown = false
    }
  }, [isReloading])
  // Only a reload repeats the request for the style sheet in the host page.
  const tryAgain = isPageStyled() ? onTryAgain : () => location.reload()
  useBackOnline(isReloading ? undefined : tryAgain)
  if (isReloading) return <ComingPart />
  return (
    <div role="alert" className={css.part}>
      {t('COMMON.NOT_LOADED')}
      <button type="button" className={button.text} onClick={tryAgain}>
        {t('COMMON.TRY_AGAIN')}
      </button>
    </div>
  )
}
