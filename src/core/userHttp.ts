import { useMemo } from 'react'
import { invariant } from '../lib/invariant.ts'
import { useDatabase } from './database.ts'
import { HttpClient, isOwnServer } from './http.ts'
import { useTenant } from './tenant.tsx'
import { refreshTokenOf } from './tokenRefresh.ts'
import { useUser } from './user.tsx'

/** The headers for REST requests of the signed-in user in the active tenant. */
function useAuthHeaders() {
  const user = useUser()
  const { activeTenant } = useTenant()
  invariant(user && activeTenant !== null, 'useAuthHeaders needs a signed-in user and a tenant')
  const { token, baseUrl } = user
  return useMemo(
    () => ({
      Authorization: `bearer ${token}`,
      mandantenCode: String(activeTenant),
      'x-tarnwell-apiurl': baseUrl,
    }),
    [token, activeTenant, baseUrl],
  )
}

/** Sends REST requests as the signed-in user. The token goes only to the user's server and the page's origin. */
export function useHttpClient() {
  const headers = useAuthHeaders()
  const benutzerCode = useUser()!.benutzerCode
  const db = useDatabase()
  return useMemo(() => {
    const baseUrl = headers['x-tarnwell-apiurl']
    const isTrusted = (url: string) => isOwnServer(url, baseUrl)
    return new HttpClient(headers, isTrusted, (refused) => refreshTokenOf({ benutzerCode, baseUrl }, db, refused))
  }, [headers, benutzerCode, db])
}
