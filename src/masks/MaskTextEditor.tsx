import { TextEditor } from '../ui/TextEditor.tsx'
import { withMaskLock } from './withMaskLock.tsx'

export const MaskTextEditor = withMaskLock(TextEditor)
