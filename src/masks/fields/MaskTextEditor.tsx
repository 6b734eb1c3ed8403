import { TextEditor } from '../../ui/fields/TextEditor.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'

export const MaskTextEditor = withMaskLock(TextEditor)
