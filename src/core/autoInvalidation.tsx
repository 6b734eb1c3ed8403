import { createContext, type ReactNode, use, useMemo, useState } from 'react'

interface AutoInvalidation {
  /** Whether a saved or deleted record leaves the other queries of the page alone. */
  isAutoInvalidationDisabled: boolean
  /** Switches the invalidation off until the returned function is called: for screens that follow the events themselves. */
  disableAutoInvalidation: () => () => void
}

const AutoInvalidationContext = createContext<AutoInvalidation>({
  isAutoInvalidationDisabled: false,
  disableAutoInvalidation: () => () => {},
})

export function AutoInvalidationProvider({ children }: { children: ReactNode }) {
  const [holders, setHolders] = useState(0)
  const value = useMemo(
    () => ({
      isAutoInvalidationDisabled: holders > 0,
      disableAutoInvalidation: () => {
        let held = true
        setHolders((count) => count + 1)
        return () => {
          if (held) setHolders((count) => count - 1)
          held = false
        }
      },
    }),
    [holders],
  )
  return <AutoInvalidationContext value={value}>{children}</AutoInvalidationContext>
}

export const useAutoInvalidation = () => use(AutoInvalidationContext)
