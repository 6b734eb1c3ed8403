import { createContext, type ReactNode, useState } from 'react'

/** The search text of the surrounding picker. Its footer uses it as the name of a new record. */
export const TypedTextContext = createContext<ReturnType<typeof keepText>>({ get: () => '', keep: () => {} })

/** Provides the search text to a picker and its footer. It is not a state, so typing causes no render. */
export function TypedTextProvider({ initial, children }: { initial?: string; children: ReactNode }) {
  const [typed] = useState(() => keepText(initial))
  return <TypedTextContext value={typed}>{children}</TypedTextContext>
}

function keepText(text = '') {
  return {
    get: () => text,
    keep: (next: string) => {
      text = next
    },
  }
}
