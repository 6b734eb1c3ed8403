import type { LucideIcon } from 'lucide-react'
import type { ComponentType } from 'react'
import type { TextKey } from '../../i18n/texts.ts'
import type { Editor } from './kit.ts'

export interface ChooserProps {
  /** Closes the chooser and changes the text where the caret was. */
  edit: (change: (editor: Editor) => void) => void
}

/** What a text can be given besides its formats. Who shows an editor hands in what makes sense there. */
export interface EditorTool {
  title: TextKey
  Icon: LucideIcon
  /** Opens below the button. */
  Chooser: ComponentType<ChooserProps>
  /** Stands beside the text and watches what is typed. */
  Watcher?: ComponentType<{ editor: Editor }>
}
