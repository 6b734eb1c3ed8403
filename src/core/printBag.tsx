/*
 * Shares one flag through a context: handlePrint raises it, and the part that prints must lower it
 * with setPrinting(false), as nothing here does.
 */
import { createContext, type ReactNode, useMemo, useState } from 'react'
import { useRequired } from '../lib/useRequired.ts'

interface PrintBag {
  printing: boolean
  setPrinting: (printing: boolean) => void
  handlePrint: () => void
}

const PrintBagContext = createContext<PrintBag | null>(null)

/** Connects a print button with the part of the screen that prints. */
export function PrintBagProvider({ children }: { children: ReactNode }) {
  const [printing, setPrinting] = useState(false)
  // Consumers rerender only when the flag changes, not whenever the provider renders.
  const bag = useMemo(() => ({ printing, setPrinting, handlePrint: () => setPrinting(true) }), [printing])
  return <PrintBagContext value={bag}>{children}</PrintBagContext>
}

export const usePrintBag = () =>
  useRequired(PrintBagContext, 'bag is undefined. Make sure that your component is rendered inside <PrintBagProvider>')
