import type { MaskProps } from '../ui/screens/screens.tsx'
import { EntityForm } from './EntityForm.tsx'
import { maskConfigOf } from './mask.tsx'
import type { FormDefinition } from './record/form.ts'
import { recordRequest } from './record/useRecordSource.ts'

type FormOf = (props: MaskProps) => FormDefinition | undefined

/** Creates the screen of a form. */
export const formScreen = (formOf: (props: MaskProps) => FormDefinition) =>
  withRecord(formOf, (props: MaskProps) => <EntityForm form={formOf(props)} {...props} />)

/** Tells a screen which record its form loads, so that the request starts before the form is rendered. */
export function withRecord<Screen extends object>(formOf: FormOf, screen: Screen) {
  const recordOf = (props: MaskProps) => {
    const mask = maskConfigOf(props)
    const form = mask.isEditMode ? formOf(props) : undefined
    return form && recordRequest(mask, form)
  }
  return Object.assign(screen, { recordOf })
}
