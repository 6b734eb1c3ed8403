import { useEffect, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import button from '../buttons/button.module.css'
import { useHasUnsavedInput } from '../stack/leaving.ts'
import { CenteredLoader } from './CenteredLoader.tsx'
import css from './MissingPart.module.css'
import { mayReload, reloadForNewCode } from './missingCode.ts'

/**
 * Replaces a part of the page whose code could not be loaded; the other parts stay usable. If a newer build is the
 * probable cause, the page reloads as soon as there are no unsaved changes.
 */
export function MissingPart({ onTryAgain }: { onTryAgain: () => void }) {
  const t = useT()
  const [mayHelp, setMayHelp] = useState(mayReload)
  const isReloading = !useHasUnsavedInput() && mayHelp
  useEffect(() => {
    if (isReloading) void reloadForNewCode().then(() => setMayHelp(false))
  }, [isReloading])
  useBackOnline(isReloading ? undefined : onTryAgain)
  if (isReloading) return <CenteredLoader />
  return (
    <div role="alert" className={css.part}>
      {t('COMMON.NOT_LOADED')}
      <button type="button" className={button.text} onClick={onTryAgain}>
        {t('COMMON.TRY_AGAIN')}
      </button>
    </div>
  )
}
