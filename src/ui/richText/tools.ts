import type { LucideIcon } from 'lucide-react'
import type { ComponentType } from 'react'
import type { TextKey } from '../../i18n/texts.ts'
import type { Editor } from './kit.ts'

export interface ChooserProps {
  /** Closes the chooser and changes the text at the caret. */
  edit: (change: (editor: Editor) => void) => void
}

/** A tool that inserts something into a text. The caller of an editor chooses the useful ones. */
export interface EditorTool {
  title: TextKey
  Icon: LucideIcon
  /** Opens below the button. */
  Chooser: ComponentType<ChooserProps>
  /** Rendered beside the text to react to typing. */
  Watcher?: ComponentType<{ editor: Editor }>
}
