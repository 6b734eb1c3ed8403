import { useEffect } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import button from '../buttons/button.module.css'
import { useHasUnsavedWords } from '../stack/leaving.ts'
import { CenteredLoader } from './CenteredLoader.tsx'
import css from './MissingPart.module.css'
import { mayReload, reloadForNewCode } from './missingCode.ts'

/**
 * Stands where a part of the page could not be fetched, and leaves all others as they are. A newer build is loaded as
 * soon as nothing unsaved would be lost with the page.
 */
export function MissingPart({ onTryAgain }: { onTryAgain: () => void }) {
  const t = useT()
  const isReloading = !useHasUnsavedWords() && mayReload()
  useEffect(() => {
    if (isReloading) reloadForNewCode()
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
