import { createContext, type ReactNode, use, useMemo, useState } from 'react'

interface BinaryTransfer {
  transferData?: File[]
  setTransferData: (files: File[] | undefined) => void
}

const BinaryTransferContext = createContext<BinaryTransfer>({ setTransferData: () => {} })

/** Passes files that were dropped on one screen to the form that opens next. */
export function BinaryTransferProvider({ children }: { children: ReactNode }) {
  const [transferData, setTransferData] = useState<File[]>()
  const value = useMemo(() => ({ transferData, setTransferData }), [transferData])
  return <BinaryTransferContext value={value}>{children}</BinaryTransferContext>
}

export const useBinaryTransfer = () => use(BinaryTransferContext)
