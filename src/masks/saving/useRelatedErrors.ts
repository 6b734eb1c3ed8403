import { useEffect } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { listErrors, SERVER_ERROR } from './formErrors.ts'

/**
 * What is wrong with one field is often put right in another: a ticket that is opened again owes no solution. The library
 * looks only at the field that changes, and the form could not be saved any more.
 */
export function useRelatedErrors({ subscribe, getErrors, trigger }: UseFormReturn) {
  useEffect(
    () =>
      subscribe({
        formState: { values: true },
        callback: ({ name }) => {
          const others = listErrors(getErrors()).flatMap((error) =>
            error.name === name || error.type === SERVER_ERROR ? [] : [error.name],
          )
          if (others.length) void trigger(others)
        },
      }),
    [subscribe, getErrors, trigger],
  )
}
