import { useEffect, useState, useSyncExternalStore } from 'react'
import { isOwnServer } from '../core/http.ts'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useHttpClient } from '../core/userHttp.ts'
import { shownAddress } from '../lib/files.ts'
import { createListeners } from '../lib/listeners.ts'
import { randomUuid } from '../lib/text.ts'
import type { EntityType } from '../model/index.ts'
import { isAbout } from './entityChanges.ts'
import { useEntityChanged } from './events.tsx'

/** Loads a protected file and returns an object URL for it; undefined while it loads, null when loading fails. */
export function useAuthenticatedObjectUrl(address: string | null | undefined) {
  const client = useHttpClient()
  const { baseUrl = '', benutzerCode } = useUser() ?? {}
  const { activeTenant } = useTenant()
  const edition = useSyncExternalStore(subscribe, () => editions.get(address ?? ''))
  const [loaded, setLoaded] = useState<{ address: string; url: string | null }>()

  useEffect(() => {
    if (!address || isLocal(address)) return
    let ended = false
    const headers = isOwnServer(address, baseUrl) ? { 'x-tarnwell-mandant': String(activeTenant) } : undefined
    const picture = sharePicture(`${benutzerCode} ${activeTenant} ${edition ?? ''} ${address}`, async () => {
      const { data } = await client.get<Blob>({ url: address, responseType: 'blob', headers })
      return shownAddress(data)
    })
    picture.url.then(
      (url) => ended || setLoaded({ address, url }),
      (error: unknown) => {
        console.debug('A protected file could not be read.', error)
        if (!ended) setLoaded({ address, url: null })
      },
    )
    return () => {
      ended = true
      picture.release()
    }
  }, [address, client, baseUrl, benutzerCode, activeTenant, edition])
  if (address && isLocal(address)) return address
  return loaded && loaded.address === address ? loaded.url : undefined
}

/** A file that was just uploaded is still in memory. */
const isLocal = (address: string) => address.startsWith('blob:')

const pictures = new Map<string, { url: Promise<string>; users: number }>()
/** Long enough to scroll a row out of view and back. */
const KEEP_UNUSED_PICTURES = 60_000

/** Shares one download between all users of a picture: a list shows the same avatar in many rows. */
function sharePicture(key: string, load: () => Promise<string>) {
  const picture = pictures.get(key) ?? { url: load(), users: 0 }
  pictures.set(key, picture)
  picture.users++
  // Allows a retry after a failure.
  picture.url.catch(() => pictures.delete(key))
  const forget = () => {
    if (picture.users) return
    if (pictures.get(key) === picture) pictures.delete(key)
    picture.url.then(
      (url) => URL.revokeObjectURL(url),
      () => {},
    )
  }
  return {
    url: picture.url,
    release: () => {
      picture.users--
      if (!picture.users) setTimeout(forget, KEEP_UNUSED_PICTURES)
    },
  }
}

/**
 * The last change of each file that was replaced but kept its address. Components that show the file then load it
 * again.
 */
const editions = new Map<string, string>()
const { subscribe, tell } = createListeners()

export function fileReplaced(address: string, changeId: string = randomUuid()) {
  editions.set(address, changeId)
  tell()
}

/**
 * Reloads the files of a record after a change elsewhere, because the server does not announce which of them has
 * changed.
 */
export function useFileNews(
  entity: EntityType | undefined,
  id: number | string | null | undefined,
  addresses: readonly (string | null | undefined)[],
) {
  useEntityChanged({
    entity,
    disabled: !id,
    onEntityChanged: (info) => {
      if (info.changeType === 'ITEM_DELETED' || !isAbout(info, id)) return
      for (const address of addresses) if (address) fileReplaced(address, info.changeId)
    },
  })
}
