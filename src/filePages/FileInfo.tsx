import { useMemo } from 'react'
import { useIsScreenFrom } from '../lib/dom.ts'
import { useOpenMask } from '../ui/screens/openMask.tsx'
import { EntityPreview } from '../ui/screens/screens.tsx'
import { useFilePage } from './filePageContext.ts'

/** The details of the customer, supplier or project, or of the selected contact. */
export function FileInfo() {
  const { type, id, contactId, chooseContact } = useFilePage()
  const { handler: openMask } = useOpenMask()
  const person = useMemo(() => ({ id: contactId, choose: chooseContact }), [contactId, chooseContact])
  return (
    <EntityPreview
      entity={type}
      ids={[id]}
      person={type === 'project' ? undefined : person}
      isPartOfPage={useIsScreenFrom('lg')}
      onEdit={() => openMask({ entity: type, id })}
    />
  )
}
