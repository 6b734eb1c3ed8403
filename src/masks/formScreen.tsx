import type { MaskProps } from '../ui/screens/screens.tsx'
import { EntityForm } from './EntityForm.tsx'
import { maskConfigOf } from './mask.tsx'
import type { FormDefinition } from './record/form.ts'
import { recordRequest } from './record/useRecordSource.ts'

type FormOf = (props: MaskProps) => FormDefinition | undefined

/** The form of a definition as a screen. */
export const formScreen = (formOf: (props: MaskProps) => FormDefinition) =>
  withRecord(formOf, (props: MaskProps) => <EntityForm form={formOf(props)} {...props} />)

/** Says of a screen which record its form will load: whoever opens it asks for that before anything is drawn. */
export function withRecord<Screen extends object>(formOf: FormOf, screen: Screen) {
  const recordOf = (props: MaskProps) => {
    const mask = maskConfigOf(props)
    const form = mask.isEditMode ? formOf(props) : undefined
    return form && recordRequest(mask, form)
  }
  return Object.assign(screen, { recordOf })
}
