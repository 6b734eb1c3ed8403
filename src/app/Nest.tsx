import type { ComponentType, ReactNode } from 'react'

export type Provider = ComponentType<{ children: ReactNode }>

/** Wraps the children in all providers. The first is the outermost. */
export function Nest({ providers, children }: { providers: Provider[]; children: ReactNode }) {
  return providers.reduceRight<ReactNode>((inner, Provider) => <Provider>{inner}</Provider>, children)
}
