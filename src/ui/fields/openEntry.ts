import { createContext, use, useEffect } from 'react'

type Count = (change: (fields: number) => number) => void

/** Counts the fields whose text is not a value yet, such as "31.02.". Provided by forms that ask before they close. */
export const OpenEntriesContext = createContext<Count>(() => {})

export function useOpenEntry(isOpen: boolean) {
  const count = use(OpenEntriesContext)
  useEffect(() => {
    if (!isOpen) return
    count((fields) => fields + 1)
    return () => count((fields) => fields - 1)
  }, [isOpen, count])
}
