import { createContext, type ReactNode, useState } from 'react'

/** What is typed into the picker around: whoever does not find it there creates it under that name. */
export const TypedTextContext = createContext<ReturnType<typeof keepText>>({ get: () => '', keep: () => {} })

/** Stands around a picker and its footer. Nothing is drawn from the text, so nothing is drawn again with every letter. */
export function TypedTextProvider({ children }: { children: ReactNode }) {
  const [typed] = useState(keepText)
  return <TypedTextContext value={typed}>{children}</TypedTextContext>
}

function keepText() {
  let text = ''
  return {
    get: () => text,
    keep: (next: string) => {
      text = next
    },
  }
}
