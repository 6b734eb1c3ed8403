import Slide, { type SlideProps } from '@mui/material/Slide'
import { useDeferredValue } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import { PreviewDialog } from '../../ui/layers/Dialog.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { useIsBeingCovered } from '../../ui/screens/shellState.ts'
import css from './areas.module.css'
import type { TableAreas } from './types.ts'

interface Props {
  rightArea?: TableAreas['right']
  className?: string
}

/** The preview of the selected records, beside the list or, on phones, over the whole screen. */
export function PreviewArea({ rightArea, className = '' }: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('sm')
  const size = useSetting(previewSize)
  // Deferred, so that rendering the preview does not delay the second click of a double click.
  const wanted = useDeferredValue(rightArea?.content ?? null, null)
  const content = useLastDefined(useIsBeingCovered() ? undefined : wanted)
  if (!rightArea?.content || !content) return null
  const preview = <div className={css.content}>{content}</div>
  if (!isWide)
    return (
      <PreviewDialog
        fullScreen
        open
        aria-label={t('COMMON.PREVIEW')}
        onClose={rightArea.onClose}
        slots={{ transition: FromRight }}
      >
        {preview}
      </PreviewDialog>
    )
  return (
    <ResizableArea
      className={`${css.preview} ${className}`}
      handles="left"
      size={size.value}
      onResize={({ width }) => width && void size.set({ width })}
    >
      <div className={css.scroll}>{preview}</div>
    </ResizableArea>
  )
}

const previewSize = SettingsCatalogue.listPreviewSize()
const FromRight = (props: SlideProps) => <Slide direction="left" {...props} />
