import { cleanupDatabase, type LocalDatabase } from './database.ts'
import { HttpError, httpClient } from './http.ts'
import { exclusively } from './tabs.ts'

/**
 * Gives a token that still works, or null when there is none; the new one reaches every tab with the signed-in user.
 * However many requests of however many tabs were refused with one token, the server is asked once: name that token.
 * A refresh that the server refuses signs out every tab.
 */
export const refreshToken = (db: LocalDatabase, refused?: string): Promise<string | null> =>
  exclusively('token_refresh', async () => {
    const user = await storedUser(db)
    if (!user) return null
    if (refused && user.token !== refused) return user.token
    try {
      const { data } = await httpClient.put<{ token?: string; refreshToken?: string }>({
        url: `${user.baseUrl}/api/Auth/RefreshToken`,
        headers: { 'x-tarnwell-apiurl': user.baseUrl },
        contentType: 'application/json',
        body: { refreshToken: user.refreshToken, application: APPLICATION },
      })
      const { token, refreshToken: next } = data
      if (!token || !next) return null
      await db.modifyLocal('usermeta', (document) =>
        document?.user?.refreshToken === user.refreshToken
          ? { ...document, user: { ...document.user, token, refreshToken: next } }
          : undefined,
      )
    } catch (error) {
      if (!(error instanceof HttpError && [400, 401].includes(error.status))) return null
      // Without locks another tab may have been faster: its new pair is then on the way.
      await new Promise((resolve) => setTimeout(resolve, GRACE))
      if ((await storedUser(db))?.refreshToken === user.refreshToken) await cleanupDatabase(db)
    }
    const current = await storedUser(db)
    return current && current.token !== user.token ? current.token : null
  })

/** How this program calls itself when it signs in. */
export const APPLICATION = 'tarnwell2.0'
const GRACE = 500

const storedUser = async (db: LocalDatabase) => (await db.getLocal('usermeta'))?.user
