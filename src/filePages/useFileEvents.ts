import { useEffect, useState } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { notify } from '../core/notify.ts'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useTenantLocation, useTenantNavigate } from '../core/tenant.tsx'
import { isAbout } from '../data/entityChanges.ts'
import { useEntityChanged, useEntityEvents } from '../data/events.tsx'
import { useReadRecords } from '../data/readRecords.ts'
import { entityName, useT } from '../i18n/texts.ts'
import { useLatest } from '../lib/useLatest.ts'
import { isPageCovered } from '../ui/layers/layers.tsx'
import { useRoutesMeta } from '../ui/screens/routesMeta.tsx'
import { sections } from '../ui/screens/sections.ts'
import { type FileItem, type ShownFile, useFilePage } from './filePageContext.ts'
import { recordsOf } from './layoutWidgets.ts'

/** In ms: long enough to read that the record was deleted. */
const FAREWELL = 1000

/** Connects an open file with the rest of the program: the title, the last opened record, and changes elsewhere. */
export function useFileEvents(file: ShownFile) {
  const { type, id, name, isMissing, contactId, isBaseDataOpen, item, choose } = file
  const t = useT()
  useDocumentTitle([entityName(type), name].filter(Boolean).join(' - '))
  const section = sections[type].segment
  useEffect(() => trackEvent('OpenFilePage', { entryPoint: section }), [section])

  const { setRouteState } = useRoutesMeta()
  useEffect(() => {
    const params = {
      ...(contactId && { contact: String(contactId) }),
      ...(isBaseDataOpen && { activeView: 'basedata' }),
    }
    setRouteState(section, isMissing ? undefined : id, params)
  }, [section, id, isMissing, contactId, isBaseDataOpen, setRouteState])

  const [isGone, setGone] = useState(false)
  const navigate = useTenantNavigate()
  const { pathname } = useTenantLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: closing a form changes the address
  useEffect(() => {
    if (!isGone) return
    setRouteState(section)
    // While a form is open, the page stays, so that the user can copy their text. It closes with the form.
    const farewell = setTimeout(() => isPageCovered() || navigate(`/${section}`), FAREWELL)
    return () => clearTimeout(farewell)
  }, [isGone, pathname, section, setRouteState, navigate])
  const shown = useLatest(item)
  const deselect = (lost: FileItem) => {
    if (shown.current !== lost) return
    lost.release?.()
    choose(undefined)
  }
  const read = useReadRecords()
  /** A saved record can now belong to another customer, supplier or project. */
  const deselectIfMoved = async (item: FileItem) => {
    const filter = [{ id: { $eq: item.id } }, ...recordsOf({ type, id }, item.entity)]
    const found = await read({ untyped: true, background: true, entity: item.entity, data: { id: null }, filter }, 1)
    if (!found.length) deselect(item)
  }
  useEntityEvents((event) => {
    const ids = event.type === 'delete' ? event.ids : [event.data?.id]
    const isMeant = (wanted: number | string) => ids.some((changed) => String(changed) === String(wanted))
    if (item && event.entity === item.entity && isMeant(item.id)) {
      if (event.type === 'delete') deselect(item)
      else void deselectIfMoved(item).catch(() => {})
    }
    if (event.type === 'delete' && event.entity === type && isMeant(id)) setGone(true)
  })
  useEntityChanged({
    entity: type,
    changeType: ['ITEM_DELETED'],
    onEntityChanged: (info) => {
      if (!isAbout(info, id)) return
      notify({ text: t('MASK.RECORD_DELETED'), variant: 'info' })
      setGone(true)
    },
  })
}

/** Closes the file and opens the search, which then does not redirect back to it. */
export function useCloseFile() {
  const { type } = useFilePage()
  const { setRouteState } = useRoutesMeta()
  const navigate = useTenantNavigate()
  return () => {
    trackEvent('CloseFilePage', { entryPoint: type })
    const section = sections[type].segment
    setRouteState(section)
    navigate(`/${section}`)
  }
}
