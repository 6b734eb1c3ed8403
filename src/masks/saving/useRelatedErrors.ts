import { useEffect } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { listErrors, SERVER_ERROR } from './formErrors.ts'

/**
 * Checks invalid fields again when others change, because these can contain the cause: a reopened ticket needs no
 * solution. The library only checks the changed field, so the error would stay and prevent saving.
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
