import type { FieldErrors } from 'react-hook-form'

export interface FormError {
  /** The (dotted) name of the field. */
  name: string
  type: string
  message?: string
}

/** The type of errors from the server. Unlike other errors, they allow another attempt. */
export const SERVER_ERROR = 'apiValidation'

/** Flattens the errors. The library nests them like the values. */
export const listErrors = (errors: FieldErrors, path = ''): FormError[] =>
  Object.entries(errors).flatMap(([key, error]) => {
    const name = path + key
    if (!error) return []
    const { type, message } = error as { type?: unknown; message?: string }
    return typeof type === 'string' ? [{ name, type, message }] : listErrors(error as FieldErrors, `${name}.`)
  })

/** Whether a (dotted) name is a field or a part of it. */
export const isPartOf = (name: string, whole: string) => `${name}.`.startsWith(`${whole}.`)
