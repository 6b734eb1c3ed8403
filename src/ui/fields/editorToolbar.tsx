import { createContext, type ReactNode, use, useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { TextFormatIcon } from '../look/icons.tsx'

const ToolbarContext = createContext({ hideToolbar: false })

/** Whether the text editors in this part of the page show their toolbars. */
export const useTextEditorToolbar = () => use(ToolbarContext)

export function TextEditorToolbarProvider({ hideToolbar, children }: { hideToolbar: boolean; children: ReactNode }) {
  const value = useMemo(() => ({ hideToolbar }), [hideToolbar])
  return <ToolbarContext value={value}>{children}</ToolbarContext>
}

/** A button that shows or hides the toolbars. The caller passes the flag to the provider. */
export function useToolbarToggleAction(initiallyHidden: boolean) {
  const t = useT()
  const [hideToolbar, setHideToolbar] = useState(initiallyHidden)
  const actions = (
    <IconButtonWithTooltip
      icon={<TextFormatIcon size={20} />}
      aria-label={t('INPUTS.FORMAT_TOOLBAR')}
      aria-pressed={!hideToolbar}
      quiet={hideToolbar}
      onClick={() => setHideToolbar(!hideToolbar)}
    />
  )
  return { actions, hideToolbar }
}
