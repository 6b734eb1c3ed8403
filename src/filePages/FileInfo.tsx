import { useMemo } from 'react'
import { EntityPreview } from '../ui/screens/screens.tsx'
import { useFilePage } from './filePageContext.ts'

/** The details of the customer, supplier or project, or of the selected contact. Their name is in the page's header. */
export function FileInfo() {
  const { type, id, contactId, chooseContact } = useFilePage()
  const person = useMemo(() => ({ id: contactId, choose: chooseContact }), [contactId, chooseContact])
  return <EntityPreview isPartOfPage entity={type} ids={[id]} person={type === 'project' ? undefined : person} />
}
