import { type ReactNode, useEffect, useState } from 'react'
import { copyText } from '../../lib/dom.ts'

interface Props {
  value: string
  /** How long `copied` stays true, in milliseconds. */
  timeout?: number
  children: (state: { copy: () => void; copied: boolean }) => ReactNode
}

export function CopyToClipboard({ value, timeout = 1000, children }: Props) {
  const [copiedAt, setCopiedAt] = useState<number>()
  useEffect(() => {
    if (copiedAt === undefined) return
    const timer = setTimeout(setCopiedAt, timeout, undefined)
    return () => clearTimeout(timer)
  }, [copiedAt, timeout])
  const copy = () => {
    // If the browser refuses, the button does not change.
    copyText(value).then(
      () => setCopiedAt(performance.now()),
      () => {},
    )
  }
  return children({ copy, copied: copiedAt !== undefined })
}
