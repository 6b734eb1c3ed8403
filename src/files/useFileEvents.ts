import { useEffect, useRef } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useTenantNavigate } from '../core/tenant.tsx'
import { useEntityEvents } from '../data/events.tsx'
import { entityName, useLanguage } from '../i18n/texts.ts'
import { useRoutesMeta } from '../ui/routesMeta.tsx'
import { type OpenFile, useOpenFile } from './openFile.ts'

/** In ms: long enough to read that the record was deleted. */
const FAREWELL = 1000

/** What the rest of the program has to know of an open file, and the other way round. */
export function useFileEvents({ type, id, name, contactId, chooseContact, isBaseDataOpen }: OpenFile) {
  useLanguage()
  useDocumentTitle([entityName(type), name].filter(Boolean).join(' - '))
  useEffect(() => trackEvent('OpenFilePage', { entryPoint: `${type}s` }), [type])

  const section = `${type}s` as const
  const { setRouteState } = useRoutesMeta()
  useEffect(() => {
    const params = {
      ...(contactId && { contact: String(contactId) }),
      ...(isBaseDataOpen && { activeView: 'basedata' }),
    }
    setRouteState(section, id, params)
  }, [section, id, contactId, isBaseDataOpen, setRouteState])

  const navigate = useTenantNavigate()
  const farewell = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(farewell.current), [])
  useEntityEvents((event) => {
    if (event.type !== 'delete') return
    const isGone = (wanted: number | undefined) => event.ids.some((deleted) => String(deleted) === String(wanted))
    if (event.entity === 'contact' && isGone(contactId)) chooseContact(undefined)
    if (event.entity !== type || !isGone(id)) return
    setRouteState(section)
    farewell.current = setTimeout(() => navigate(`/${section}`), FAREWELL)
  })
}

/** Leaves the file for the search of its kind, which does not lead back to it. */
export function useCloseFile() {
  const { type } = useOpenFile()
  const { setRouteState } = useRoutesMeta()
  const navigate = useTenantNavigate()
  return () => {
    trackEvent('CloseFilePage', { entryPoint: type })
    setRouteState(`${type}s`)
    navigate(`/${type}s`)
  }
}
