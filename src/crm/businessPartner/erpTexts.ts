import { useMemo } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'

export interface ErpTextKind {
  label: string
  value: string
}

export type ErpTextType = 'HEADER' | 'CLOSING'

interface ErpText {
  textType: string
  text?: string | null
}

const kinds = {
  customer: [
    ['COMMON.OFFER', 'OFFER'],
    ['COMMON.DELIVERYNOTE', 'DELIVERY_NOTE'],
    ['COMMON.INVOICE', 'INVOICE'],
    ['COMMON.CONTRACT', 'ORDER'],
  ],
  supplier: [
    ['COMMON.DELIVERYNOTE', 'DELIVERY_NOTE'],
    ['COMMON.ORDER', 'BOOKING'],
    ['COMMON.DEMAND', 'DEMAND'],
  ],
} as const

/** The kinds of documents with default texts, sorted by name. */
export function useErpTextKinds(entity?: EntityType): ErpTextKind[] {
  const t = useT()
  return useMemo(
    () =>
      kinds[entity === 'supplier' ? 'supplier' : 'customer']
        .map(([label, value]) => ({ label: t(label), value }))
        .sort((a, b) => (a.label < b.label ? -1 : 1)),
    [entity, t],
  )
}

export const textTypeOf = (kind: string, type: ErpTextType) => `${kind}_${type}`

/** Returns the texts with one of them replaced or added. */
export const withText = (texts: ErpText[], textType: string, text: string): ErpText[] =>
  texts.some((entry) => entry.textType === textType)
    ? texts.map((entry) => (entry.textType === textType ? { ...entry, text } : entry))
    : [...texts, { textType, text }]
