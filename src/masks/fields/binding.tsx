import { cloneElement, createContext, type ReactElement, type ReactNode, use, useState } from 'react'
import {
  FormProvider,
  type UseControllerProps,
  type UseFormReturn,
  useController,
  useFormContext,
  useFormState,
} from 'react-hook-form'
import { invariant } from '../../lib/invariant.ts'
import { useFieldOfTab } from '../frame/MaskTabContext.tsx'

/** What is read of the JSON schema that a form carries in its context as `schema`. */
interface Schema {
  type?: string | string[]
  required?: string[]
  properties?: Record<string, Schema>
}

/** Walks a dotted name down the schema. */
function isRequired(schema: Schema | undefined, name: string) {
  const path = name.split('.')
  const field = path.pop()!
  const owner = path.reduce<Schema | undefined>((object, step) => object?.properties?.[step], schema)
  return owner?.required?.includes(field) ?? false
}

interface FormForFieldsProps {
  form: UseFormReturn
  /** In a new browser it comes after the form: then the fields are drawn anew, with their stars. */
  schema?: object | null
  children: ReactNode
}

/** Hands the form to its fields. They watch its state by themselves: with it in here, every change of it would draw them all. */
export function FormForFields({ form, schema, children }: FormForFieldsProps) {
  const [given, give] = useState(() => ({ schema, form: { ...form } }))
  if (given.schema !== schema) give({ schema, form: { ...form } })
  return <FormProvider {...given.form}>{children}</FormProvider>
}

/** What stands for a missing value where records are read first; in forms the label takes its place. */
export const PlaceholderContext = createContext<((value: unknown) => string) | undefined>(undefined)

/** The library's controller; its field also knows whether it must be filled, what is wrong with it, and counts for its tab. */
export function useMaskController(props: UseControllerProps) {
  const { name } = props
  const { control } = useFormContext()
  const { field, fieldState, formState } = useController(props)
  useFieldOfTab(name)
  const required = isRequired((props.control ?? control)._options.context?.schema, name)
  const placeholder = use(PlaceholderContext)?.(field.value)
  const bound = { ...field, required, error: fieldState.error?.message, ...(placeholder && { placeholder }) }
  return { field: bound, fieldState, formState }
}

/** What the schema says of a picked record: it knows only the field that keeps the record's id. */
export function useIdRules(name: string) {
  const { control } = useFormContext()
  const { schema, idLinks } = control._options.context ?? {}
  const id: string | undefined = idLinks?.[name]?.to
  const { errors } = useFormState({ name: id ?? name, exact: true })
  useFieldOfTab(id)
  return { required: !!id && isRequired(schema, id), error: errors[id ?? '']?.message as string | undefined }
}

interface MaskControllerProps extends UseControllerProps {
  render?: (bound: ReturnType<typeof useMaskController>) => ReactNode
  /** Without `render`: one control that takes value, onChange, required and error. */
  children?: ReactElement
}

export function MaskController({ render, children, ...props }: MaskControllerProps) {
  const bound = useMaskController(props)
  if (render) return render(bound)
  invariant(children, 'MaskController needs a control: as its one child or drawn by `render`')
  return cloneElement(children, bound.field)
}
