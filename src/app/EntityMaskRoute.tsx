import { useEffect, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'
import { trackEvent } from '../core/analytics.ts'
import { useTenantLocation, useTenantNavigate } from '../core/tenant.tsx'
import { parseListEntityType } from '../lists/listEntityType.ts'
import { useAfterSaveClose } from '../masks/saving/useAfterSaveClose.ts'
import type { EntityType } from '../model/index.ts'
import { maskPath, NEW_RECORD_ID, OpenMaskProvider } from '../ui/screens/openMask.tsx'
import { EntityMask, type MaskProps, type OnOpenMask, type OpenMaskRequest } from '../ui/screens/screens.tsx'
import { sectionEntities, sections } from '../ui/screens/sections.ts'
import { startTypingAhead } from '../ui/screens/useTypedAhead.ts'
import { useStackRouteMatch } from '../ui/stack/routes.ts'

export type MaskEntryPoint =
  | 'home'
  | 'fileDetailPage'
  | 'fileDetailPageEntityList'
  | 'entityList'
  | 'convertViaEntityList'
  | 'convertViaFileDetailPageEntityList'

/** The form that the address names, in a drawer over the page. */
export function EntityMaskRoute({ analyticsEntryPoint }: { analyticsEntryPoint: MaskEntryPoint }) {
  const { entityType, entityId, subEntityType = '', subEntityId } = useOverlayRouteParams()
  const [query] = useSearchParams()
  // Memoized, because the form restarts when these values change.
  const { template, openTab, params } = useMemo(() => readQuery(query), [query])
  const fileTemplate = useMemo(() => templateFromFilePath(entityType, entityId), [entityType, entityId])
  const { entityType: entity, entityVariant } = parseListEntityType(subEntityType)
  const id = subEntityId === NEW_RECORD_ID ? undefined : subEntityId
  const entryPoint = analyticsEntryPoint === 'fileDetailPage' ? entityType : analyticsEntryPoint
  useEffect(() => {
    trackEvent(id === undefined ? 'AddElement' : 'EditElement', { name: subEntityType, entryPoint })
  }, [id, subEntityType, entryPoint])

  const onAfterSave = useAfterSaveClose(analyticsEntryPoint)
  const formKey = useFormKey(`${entity}_${id}`)
  return (
    <OpenMaskProvider onOpenMask={useOpenInPlace()}>
      <EntityMask
        key={formKey}
        entity={entity as EntityType}
        entityVariant={entityVariant ?? undefined}
        id={id}
        template={template ?? fileTemplate}
        openTab={openTab}
        params={params}
        onAfterSave={onAfterSave}
        analyticsEntryPoint={analyticsEntryPoint}
      />
    </OpenMaskProvider>
  )
}

/** Another record gets a new form. After creating a record the form stays, although its address changes. */
function useFormKey(record: string) {
  const { state } = useTenantLocation()
  const [shown, show] = useState({ record, formKey: record })
  if (record !== shown.record) show({ record, formKey: state?.keepsView ? shown.formKey : record })
  return shown.formKey
}

/**
 * The parameters of the drawer's address. While the drawer closes the address has already changed, so the last ones are
 * kept.
 */
function useOverlayRouteParams() {
  const params = useStackRouteMatch()?.params
  const [last, setLast] = useState(params)
  if (params && JSON.stringify(params) !== JSON.stringify(last)) setLast(params)
  return params ?? last ?? {}
}

/** Reads the parameters of a form. `template` names the record that presets a new one, such as "customer:5". */
export function readQuery(query: URLSearchParams) {
  const { template = '', openTab, ...params } = Object.fromEntries(query)
  const [, entity, id] = /^(.+?):(.+)$/.exec(template) ?? []
  return { template: entity && id ? { entity: entity as EntityType, id } : undefined, openTab, params }
}

/** A record created on the page of a customer, supplier or project belongs to it. */
function templateFromFilePath(segment?: string, id?: string): MaskProps['template'] {
  const entity = sectionEntities.find((one) => sections[one].segment === segment)
  return entity && id ? { entity, id } : undefined
}

/** Opens the next form in place of the current one. */
function useOpenInPlace(): OnOpenMask {
  const navigate = useTenantNavigate()
  const { pathname } = useTenantLocation()
  return useMemo(() => {
    const getHref = (request: OpenMaskRequest) => maskPath(pathname, request)
    const handler = (request: OpenMaskRequest) => {
      if (request.id == null) startTypingAhead()
      navigate(getHref(request), { replace: true })
    }
    return { getHref, handler }
  }, [pathname, navigate])
}
