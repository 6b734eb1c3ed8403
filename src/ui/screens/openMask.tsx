import { useApolloClient } from '@apollo/client/react'
import { createContext, type ReactNode, useCallback, useMemo } from 'react'
import { useTenantNavigate } from '../../core/tenant.tsx'
import { useEntityEventsContext, useNews } from '../../data/events.tsx'
import { askAhead } from '../../data/knownAnswers.ts'
import { listQueryOf } from '../../data/request.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { type OnOpenMask, type OpenMaskRequest, useScreens } from './screens.tsx'
import { startTypingAhead } from './useTypedAhead.ts'

/** The id of a record that is being created, in paths and forms. */
export const NEW_RECORD_ID = 'new'

const OpenMaskContext = createContext<OnOpenMask | null>(null)

/** Defines how lists and previews below it open the form of a record. Pass a constant or memoised value. */
export function OpenMaskProvider({ onOpenMask, children }: { onOpenMask: OnOpenMask; children: ReactNode }) {
  return <OpenMaskContext value={onOpenMask}>{children}</OpenMaskContext>
}

export const useOpenMask = () =>
  useRequired(OpenMaskContext, 'context is null. Make sure you wrapped your component with <OpenMaskProvider />')

/** The address of a form over a page. It replaces another form that is open there. */
export function maskPath(path: string, { entity, id, template, openTab, params }: OpenMaskRequest) {
  const [page] = path.split('/details/') as [string]
  // If the list shows the same entity, the address does not repeat it: "/more/entity/customer/details/5", but
  // "/customers/details/customer/5".
  const [, listed] = /\/entity\/([^/(]+)[^/]*$/.exec(page) ?? []
  const form = [page, 'details', ...(entity === listed ? [] : [entity]), id ?? NEW_RECORD_ID].join('/')
  const query = new URLSearchParams()
  if (template) query.set('template', `${template.entity}:${template.id}`)
  for (const [name, value] of Object.entries({ openTab, ...params })) if (value) query.set(name, value)
  return query.size > 0 ? `${form}?${query}` : form
}

/** Opens forms over the page, at addresses below its own. */
export function useOpenOverPage(path: string): OnOpenMask {
  const navigate = useTenantNavigate()
  const askForRecord = useAskForRecord()
  return useMemo(() => {
    const getHref = (request: OpenMaskRequest) => maskPath(path, request)
    /** The address of the form whose record was requested when a double click began. */
    let prepared: string | undefined
    const prepare = (request: OpenMaskRequest) => {
      prepared = getHref(request)
      askForRecord(request)
    }
    const handler = (request: OpenMaskRequest) => {
      if (getHref(request) !== prepared) askForRecord(request)
      prepared = undefined
      if (request.id == null) startTypingAhead()
      navigate(getHref(request))
    }
    return { getHref, handler, prepare }
  }, [path, navigate, askForRecord])
}

/**
 * Requests the record before the form is drawn, so that the response arrives earlier. If a change is being saved, the
 * form sends the request itself a moment later.
 */
function useAskForRecord() {
  const client = useApolloClient()
  const { isChanging } = useEntityEventsContext()
  const newsOf = useNews()
  const { masks } = useScreens()
  return useCallback(
    (request: OpenMaskRequest) => {
      const record = masks[request.entity]?.loaded?.()?.recordOf?.(request)
      if (!record || isChanging()) return
      const news = newsOf(request.entity, request.id)
      askAhead(client, listQueryOf(JSON.stringify(record), 1), { batch: record.batch }, news)
    },
    [client, masks, isChanging, newsOf],
  )
}
