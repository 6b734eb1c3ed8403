import { useMemo } from 'react'
import { usePermissions } from '../data/permissions.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { type PostIt, postItFields, type Reach, reachFields } from './filePageContext.ts'
import { type FileOwner, ownerTypes } from './layoutWidgets.ts'

/** The name of the open customer, supplier or project, and of the selected contact. */
export function useFileRecord({ type, id, contactId }: FileOwner) {
  const record = useDataProvider(
    {
      untyped: true,
      live: true,
      entity: type,
      operationName: 'GetNameOfFile',
      data: {
        id: null,
        name: null,
        postIt: postItFields,
        // The right to edit a project depends on its creator.
        ...(type === 'project' ? { creatorUserId: null, childProjects: [{ id: null, name: null }] } : reachFields),
      },
      filter: [{ id: { $eq: id } }],
    },
    1,
  )
  const contact = useDataProvider(
    {
      live: true,
      entity: 'contact',
      operationName: 'GetNameOfContact',
      data: { id: null, displayName: null },
      filter: [{ id: { $eq: contactId } }, { businessPartnerType: { $eq: ownerTypes[type] } }],
      skip: !contactId,
    },
    1,
  )
  const [file] = record.data as FileRecord[]
  const mayEdit = usePermissions().untypedPermissions(type).canEdit(file)
  const isMissing = !file && !record.pending && !record.failed
  // The previous contact's data stays until the new one has loaded, so compare the id.
  const contactName = contact.data.find((one) => one?.id === contactId)?.displayName
  return useMemo(
    () => ({
      name: file?.name,
      reach: file,
      childProjects: file?.childProjects ?? undefined,
      note: file && (file.postIt ?? null),
      contactName,
      isMissing,
      mayEdit,
    }),
    [file, contactName, isMissing, mayEdit],
  )
}

interface FileRecord extends Reach {
  name: string
  childProjects?: { id: number; name: string | null }[] | null
  postIt?: PostIt | null
}
