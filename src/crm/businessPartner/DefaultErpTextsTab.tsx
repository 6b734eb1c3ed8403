import { useState } from 'react'
import { useMask } from '../../masks/mask.tsx'
import { DefaultErpTextSection } from './DefaultErpTextSection.tsx'
import { useErpTextKinds } from './erpTexts.ts'

/** The texts above and below the positions in a business partner's documents. */
export function DefaultErpTextsTab() {
  const kinds = useErpTextKinds(useMask().entity)
  const [chosen, choose] = useState(kinds[0]!.value)
  const kind = { tab: chosen, tabs: kinds, handleTabChange: (_: unknown, value: string) => choose(value) }
  return (
    <>
      <DefaultErpTextSection type="HEADER" {...kind} />
      <DefaultErpTextSection type="CLOSING" {...kind} />
    </>
  )
}
