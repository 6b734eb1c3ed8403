import type { FieldErrors } from 'react-hook-form'

export interface FormError {
  /** The (dotted) name of the field. */
  name: string
  type: string
  message?: string
}

/** Unlike errors of the form's own, these do not keep anybody from trying again. */
export const SERVER_ERROR = 'apiValidation'

/** The library keeps errors as it keeps values: that of a field within a record lies within the record's. */
export const listErrors = (errors: FieldErrors, path = ''): FormError[] =>
  Object.entries(errors).flatMap(([key, error]) => {
    const name = path + key
    if (!error) return []
    const { type, message } = error as { type?: unknown; message?: string }
    return typeof type === 'string' ? [{ name, type, message }] : listErrors(error as FieldErrors, `${name}.`)
  })

/** Whether a (dotted) name stands for a field or for something within it. */
export const isPartOf = (name: string, whole: string) => `${name}.`.startsWith(`${whole}.`)
