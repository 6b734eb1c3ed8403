import { useApolloClient } from '@apollo/client/react'
import { useEffect, useEffectEvent, useMemo } from 'react'
import { knownName } from '../data/knownAnswers.ts'
import { usePermissions } from '../data/permissions.ts'
import { useSearchHistory } from '../data/searchHistory.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useFailure } from '../ui/waiting/failures.tsx'
import { type PostIt, postItFields, type Reach, reachFields } from './filePageContext.ts'
import { type FileOwner, ownerTypes } from './layoutWidgets.ts'

/**
 * The name of the open customer, supplier or project, and the selected contact. The address can still contain a contact
 * that was deleted. It is then not selected.
 */
export function useFileRecord({ type, id, contactId: wantedId }: FileOwner) {
  const record = useDataProvider(
    {
      untyped: true,
      live: true,
      entity: type,
      operationName: 'GetNameOfFile',
      data: {
        id: null,
        name: null,
        number: null,
        postIt: postItFields,
        // The right to edit a project depends on its creator.
        ...(type === 'project'
          ? { creatorUserId: null, childProjects: [{ id: null, name: null }], projectStatus: { closedStatus: null } }
          : { ...reachFields, extinct: null }),
      },
      filter: [{ id: { $eq: id } }],
    },
    1,
  )
  useFailure(record.failed ? record.refetch : undefined, true)
  const seenName = useSeenName(type, id)
  const contact = useDataProvider(
    {
      live: true,
      entity: 'contact',
      operationName: 'GetNameOfContact',
      data: { id: null, displayName: null },
      filter: [{ id: { $eq: wantedId } }, { businessPartnerType: { $eq: ownerTypes[type] } }],
      skip: !wantedId,
    },
    1,
  )
  const [file] = record.data as FileRecord[]
  useLastOpened(type, file)
  const mayEdit = usePermissions().untypedPermissions(type).canEdit(file)
  const isMissing = !file && !record.pending && !record.failed
  // The previous contact's data stays until the new one has loaded, so compare the id.
  const found = contact.data.find((one) => one?.id === wantedId)
  const contactId = found || contact.pending || contact.failed ? wantedId : undefined
  const contactName = found?.displayName
  return useMemo(
    () => ({
      name: file?.name,
      title: file?.name ?? seenName,
      isComing: !file && record.pending,
      reach: file,
      childProjects: file?.childProjects ?? undefined,
      note: file && (file.postIt ?? null),
      contactId,
      contactName,
      isMissing,
      isClosed: (file?.projectStatus?.closedStatus ?? file?.extinct) === -1,
      mayEdit,
    }),
    [file, seenName, record.pending, contactId, contactName, isMissing, mayEdit],
  )
}

/** The name that the user has seen in a list or chosen in a search. Shown until the record is loaded. */
function useSeenName(type: FileOwner['type'], id: number) {
  const client = useApolloClient()
  const { lastSearchItems } = useSearchHistory()
  return useMemo(
    () => knownName(client, type, id) ?? lastSearchItems[type]?.find((item) => item.id === String(id))?.name,
    [client, lastSearchItems, type, id],
  )
}

/** Puts the record on top of those that the user has opened last, from wherever they have come. */
function useLastOpened(type: FileOwner['type'], file: FileRecord | undefined) {
  const { lastSearchItems, saveSearchItem } = useSearchHistory()
  const remember = useEffectEvent((id: string) => {
    // Browsing through several records would push out all others.
    const isBrowsing = new URLSearchParams(location.search).has('ids')
    if (file && !isBrowsing && lastSearchItems[type]?.[0]?.id !== id)
      saveSearchItem(type, { id, number: file.number ?? '', name: file.name })
  })
  const id = file && String(file.id)
  useEffect(() => {
    if (id) remember(id)
  }, [id])
}

interface FileRecord extends Reach {
  id: number
  name: string
  number: string | null
  extinct?: number | null
  projectStatus?: { closedStatus: number | null } | null
  childProjects?: { id: number; name: string | null }[] | null
  postIt?: PostIt | null
}
