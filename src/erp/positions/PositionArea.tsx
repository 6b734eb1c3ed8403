import Slide, { type SlideProps } from '@mui/material/Slide'
import type { ComponentProps } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { PositionEditMask } from './PositionEditMask.tsx'
import type { Position } from './positionRows.ts'
import css from './positions.module.css'

interface Props extends Omit<ComponentProps<typeof PositionEditMask>, 'position'> {
  /** The selected position. */
  position: Position | undefined
  /** Whether the user is choosing a new position. */
  isAdding: boolean
}

/**
 * All fields of the selected position, beside the grid if the user has opened that area. On phones they cover the
 * screen.
 */
export function PositionArea({ position, isAdding, ...mask }: Props) {
  const t = useT()
  const isShown = useSetting(SettingsCatalogue.showListPreview({ entityType: 'position' }))
  const size = useSetting(SettingsCatalogue.positionMaskAreaSize())
  // The last position stays until the next is selected, so that the grid's width does not jump.
  const last = useLastDefined(position)
  if (!useIsScreenFrom('md'))
    return (
      <BareDialog
        fullScreen
        aria-label={t('COMMON.POSITION')}
        open={!!position}
        onClose={() => {
          // Browsers fire no blur event when Back removes a field. Then a typed date would be lost.
          if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
          mask.onClose()
        }}
        slots={{ transition: FromRight }}
      >
        {position && <PositionEditMask {...mask} position={position} />}
      </BareDialog>
    )
  if (!isShown.value || !(position ?? (isAdding && last))) return null
  return (
    <ResizableArea
      className={css.side}
      handles="left"
      minWidth={250}
      maxWidth={1200}
      size={size.value}
      onResize={({ width }) => width && void size.set({ width })}
    >
      {position ? (
        <PositionEditMask {...mask} position={position} onClose={() => void isShown.set(false)} />
      ) : (
        <div className={css.mask} />
      )}
    </ResizableArea>
  )
}

const FromRight = (props: SlideProps) => <Slide direction="left" {...props} />
