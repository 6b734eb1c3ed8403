import { memo, Suspense, useEffect } from 'react'
import { useParams, useSearchParams } from 'react-router'
import { trackEvent } from '../core/analytics.ts'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useTenantLocation } from '../core/tenant.tsx'
import { useIsUnknownDocumentClass } from '../data/documentClasses.tsx'
import { findText, useLanguage } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { listName } from '../tables/listSettings.ts'
import { useOpenOverPage } from '../ui/screens/openMask.tsx'
import { useDrawnOnceLoaded, useScreens } from '../ui/screens/screens.tsx'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { useComingCode } from '../ui/waiting/useComingCode.ts'
import { EntityListProviders } from './EntityListProviders.tsx'
import { ListPageFrame } from './ListPageFrame.tsx'
import { parseListEntityType } from './listEntityType.ts'
import { OwnerFilter } from './OwnerFilter.tsx'

export function EntityListPage() {
  const { entityType: segment = '', fileType, fileId } = useParams()
  const { pathname } = useTenantLocation()
  const [query] = useSearchParams()
  return (
    <ListPage
      segment={segment}
      path={pathname.split('/details/')[0]!}
      closeUrl={pathname.slice(0, pathname.indexOf('/entity'))}
      customTitle={query.get('customizedTitle')}
      entryPoint={fileType}
      ownerId={fileId}
    />
  )
}

interface ListPageProps {
  /** The entity's name in the address. */
  segment: string
  /** The path of the list, without a form that is open over it. */
  path: string
  closeUrl: string
  customTitle: string | null
  /** The section and the id of the customer, supplier or project whose records the list shows. */
  entryPoint?: string
  ownerId?: string
}

/** Memoised: a form that opens over the list changes the address, but not these props. */
const ListPage = memo(function Page({ segment, path, closeUrl, customTitle, entryPoint, ownerId }: ListPageProps) {
  const { entityType, entityVariant, prefilter } = parseListEntityType(segment)
  const { lists } = useScreens()
  const isUnknownClass = useIsUnknownDocumentClass(entityVariant ?? '')
  const isValid = entityType !== 'document' || !entityVariant || !isUnknownClass
  const List = isValid ? lists[entityType as EntityType] : undefined
  const onOpenMask = useOpenOverPage(path)
  const title = useListTitle(entityType, entityVariant, customTitle)
  useDocumentTitle(title)
  useDrawnOnceLoaded(List)
  useComingCode(List && (entityType as EntityType))
  useEffect(() => trackEvent('OpenList', { name: entityType, entryPoint }), [entityType, entryPoint])
  return (
    <ListPageFrame
      title={List ? title : '404 Not Found'}
      closeUrl={closeUrl}
      entity={entityType}
      analyticsEntryPoint={entryPoint}
    >
      {List && (
        <Suspense fallback={<ComingPart />}>
          <EntityListProviders key={segment} entityType={entityType as EntityType} onOpenMask={onOpenMask}>
            <OwnerFilter key={ownerId} entity={entityType as EntityType} segment={entryPoint} id={Number(ownerId)}>
              <List isPage entityType={entityType as EntityType} prefilter={prefilter} />
            </OwnerFilter>
          </EntityListProviders>
        </Suspense>
      )}
    </ListPageFrame>
  )
})

/** The title from the link, or the document class, or the entity's name in the plural. */
function useListTitle(entityType: string, entityVariant: string | null, custom: string | null) {
  useLanguage()
  if (custom) return findText(custom) ?? custom
  return entityVariant || listName(entityType)
}
