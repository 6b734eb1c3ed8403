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

/** The documents that have default texts, by their names. */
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

/** The texts of all kinds of documents, as the server wants them, with one of them changed. */
export const withText = (texts: ErpText[], kinds: ErpTextKind[], textType: string, text: string): ErpText[] =>
  (['CLOSING', 'HEADER'] as const)
    .flatMap((type) => kinds.map(({ value }) => textTypeOf(value, type)))
    .map((known) => ({ textType: known, ...texts.find((entry) => entry.textType === known) }))
    .map((entry) => (entry.textType === textType ? { ...entry, text } : entry))
