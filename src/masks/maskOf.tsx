import type { MaskProps } from '../ui/screens/screens.tsx'
import { DefinedMask } from './DefinedMask.tsx'
import { maskConfigOf } from './mask.tsx'
import type { FormDefinition } from './record/form.ts'
import { recordRequest } from './record/useRecordSource.ts'

type FormOf = (props: MaskProps) => FormDefinition | undefined

/** Creates the mask of a form definition. */
export const maskOf = (formOf: (props: MaskProps) => FormDefinition) =>
  withRecord(formOf, (props: MaskProps) => <DefinedMask form={formOf(props)} {...props} />)

/** Tells a screen's callers which record its mask loads, so that they can request it before anything is drawn. */
export function withRecord<Screen extends object>(formOf: FormOf, screen: Screen) {
  const recordOf = (props: MaskProps) => {
    const mask = maskConfigOf(props)
    const form = mask.isEditMode ? formOf(props) : undefined
    return form && recordRequest(mask, form)
  }
  return Object.assign(screen, { recordOf })
}
