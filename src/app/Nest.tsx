import type { ComponentType, ReactNode } from 'react'

export type Provider = ComponentType<{ children: ReactNode }>

/** Puts the children into all providers, the first one outermost. */
export function Nest({ providers, children }: { providers: Provider[]; children: ReactNode }) {
  return providers.reduceRight<ReactNode>((inner, Provider) => <Provider>{inner}</Provider>, children)
}
