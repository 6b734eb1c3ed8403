import Slide, { type SlideProps } from '@mui/material/Slide'
import { type ReactNode, useDeferredValue, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { TEXT_FIELDS, useIsScreenFrom } from '../../lib/dom.ts'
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
  const [typing] = useState(rememberTyping)
  const isOpen = !!rightArea?.content && !!content
  useEffect(() => {
    if (!isOpen) typing.take()
  }, [isOpen, typing])
  if (!isOpen) return null
  const preview = <FocusedContent typing={typing}>{content}</FocusedContent>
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

/** Keeps the number of the text in which the user is typing until another preview takes it. */
function rememberTyping() {
  let index = -1
  return {
    leave: (last: number) => {
      index = last
    },
    take: () => {
      const last = index
      index = -1
      return last
    },
  }
}

/** Turning a phone creates the preview anew in another place. The text in which the user is typing keeps the focus. */
function FocusedContent({ typing, children }: { typing: ReturnType<typeof rememberTyping>; children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const before = place.current!
    return () => typing.leave(textsIn(before).indexOf(document.activeElement as HTMLInputElement))
  }, [typing])
  useEffect(() => {
    const index = typing.take()
    if (index < 0) return
    // The dialog takes the focus when it opens and returns it when it closes.
    const timer = setTimeout(() => writeOn(textsIn(place.current!)[index]))
    return () => clearTimeout(timer)
  }, [typing])
  return (
    <div ref={place} className={css.content}>
      {children}
    </div>
  )
}

const textsIn = (place: Element) => [...place.querySelectorAll<HTMLInputElement>(TEXT_FIELDS)]

/** Focuses a text, with the cursor at its end. */
function writeOn(text?: HTMLInputElement) {
  text?.focus()
  if (text?.isContentEditable) {
    getSelection()?.selectAllChildren(text)
    getSelection()?.collapseToEnd()
  } else if (typeof text?.selectionEnd === 'number') text.setSelectionRange(text.value.length, text.value.length)
}

const previewSize = SettingsCatalogue.listPreviewSize()
const FromRight = (props: SlideProps) => <Slide direction="left" {...props} />
