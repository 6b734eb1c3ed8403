import { createContext, type ReactNode, use, useState } from 'react'
import {
  FormProvider,
  type UseControllerProps,
  type UseFormReturn,
  useController,
  useFormContext,
  useFormState,
} from 'react-hook-form'
import { useFieldOfTab } from '../frame/MaskTabContext.tsx'

/** The parts of the JSON schema that the fields use. A form has the schema in its context. */
interface Schema {
  type?: string | string[]
  required?: string[]
  properties?: Record<string, Schema>
}

/** Follows a dotted name through the schema. */
function isRequired(schema: Schema | undefined, name: string) {
  const path = name.split('.')
  const field = path.pop()!
  const owner = path.reduce<Schema | undefined>((object, step) => object?.properties?.[step], schema)
  return owner?.required?.includes(field) ?? false
}

interface FormForFieldsProps {
  form: UseFormReturn
  /** On a first visit the schema arrives after the form. The fields are then redrawn with their required marks. */
  schema?: object | null
  children: ReactNode
}

/**
 * Provides the form to its fields. The context does not contain the form's state, because every change would redraw all
 * fields. Each field subscribes to its own state.
 */
export function FormForFields({ form, schema, children }: FormForFieldsProps) {
  const [given, give] = useState(() => ({ schema, form: { ...form } }))
  if (given.schema !== schema) give({ schema, form: { ...form } })
  return <FormProvider {...given.form}>{children}</FormProvider>
}

/** The placeholder for empty values in previews. In forms the label replaces it. */
export const PlaceholderContext = createContext<((value: unknown) => string) | undefined>(undefined)

/**
 * Binds a control to a field of the form, including its required mark and error. The field's errors count for its tab.
 */
export function useMaskController(props: UseControllerProps) {
  const { name } = props
  const { control } = useFormContext()
  const { field, fieldState, formState } = useController(props)
  useFieldOfTab(name)
  const { schema, named } = (props.control ?? control)._options.context ?? {}
  const required = name === named || isRequired(schema, name)
  const placeholder = use(PlaceholderContext)?.(field.value)
  const bound = { ...field, required, error: fieldState.error?.message, ...(placeholder && { placeholder }) }
  return { field: bound, fieldState, formState }
}

/**
 * The schema's rules for a picked record. They are those of its id field, because the schema does not contain the
 * record.
 */
export function useIdRules(name: string) {
  const { control } = useFormContext()
  const { schema, idLinks } = control._options.context ?? {}
  const id: string | undefined = idLinks?.[name]?.to
  const { errors } = useFormState({ name: id ?? name, exact: true })
  useFieldOfTab(id)
  return { required: !!id && isRequired(schema, id), error: errors[id ?? '']?.message as string | undefined }
}

interface MaskControllerProps extends UseControllerProps {
  render: (bound: ReturnType<typeof useMaskController>) => ReactNode
}

export const MaskController = ({ render, ...props }: MaskControllerProps) => render(useMaskController(props))
