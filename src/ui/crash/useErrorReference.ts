import { use, useEffect, useEffectEvent, useState } from 'react'
import { reportError } from '../../core/errorReporting.ts'
import { useUser } from '../../core/user.tsx'
import { ApiVersionContext } from '../../core/version.ts'

interface ErrorReference {
  /** The number of the report. */
  id: string
  /** The number together with the details that support asks for, to be copied. */
  details: string
}

/** Reports an error and returns its reference for support; undefined if error reporting is off. */
export function useErrorReference(error: unknown): ErrorReference | undefined {
  const customerNumber = useUser()?.kundennummer
  const apiVersion = use(ApiVersionContext)?.version
  const [reference, setReference] = useState<ErrorReference>()

  const describe = useEffectEvent(async () => {
    const { getDebugInfo } = await import('../../core/debugInfo.ts')
    return getDebugInfo({ customerNumber, apiVersion }).map(({ key, value }) => `${key}: ${value}`)
  })
  useEffect(() => {
    const refer = async () => {
      const id = await reportError(error)
      // The script that describes the browser can fail to load as well.
      if (id) setReference({ id, details: [id, ...(await describe().catch(() => []))].join('\n') })
    }
    void refer()
  }, [error])
  return reference
}
