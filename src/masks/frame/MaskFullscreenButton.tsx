import { Maximize2, Minimize2 } from 'lucide-react'
import { use } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { MaskFullscreenContext } from '../../ui/stack/fullscreen.tsx'
import css from './MaskFullscreenButton.module.css'

/** Hidden on narrow screens, where forms already use nearly the full width. */
export function MaskFullscreenButton() {
  const t = useT()
  const { fullscreen, setFullscreen } = use(MaskFullscreenContext)
  const Icon = fullscreen ? Minimize2 : Maximize2
  return (
    <IconButtonWithTooltip
      quiet
      className={css.button}
      size="large"
      tooltip={t('COMMON.FULLSCREEN')}
      aria-pressed={fullscreen}
      icon={<Icon size={20} strokeWidth={1.75} />}
      onClick={() => setFullscreen(!fullscreen)}
    />
  )
}
