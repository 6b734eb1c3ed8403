// @vitest-environment node
import { ApolloClient, HttpLink, InMemoryCache } from '@apollo/client'
import { firstValueFrom, skipWhile } from 'rxjs'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { keyOf } from '../../sandbox/model.ts'
import { Sandbox } from '../../sandbox/sandbox.ts'
import { md5 } from '../../sandbox/sessions.ts'
import { changeTenantAction, createActionStore, logoutAction, refreshUserAction, type UserAction } from './actions.ts'
import {
  ensureUserMetaDoc,
  type LocalDatabase,
  openDatabase,
  type SessionUser,
  type SettingDocument,
} from './database.ts'
import { startSessionEpics } from './sessionEpics.ts'
import { refreshToken, refreshTokenOf } from './tokenRefresh.ts'

let sandbox: Sandbox
let server: Awaited<ReturnType<Sandbox['listen']>>
let tabs: { close: () => void }[]
/**
 * Part of the database name: the tabs of one test share their data, and the next test gets a
 * database of its own.
 */
let browser = 0

beforeEach(async () => {
  sandbox = new Sandbox({ customers: 20 })
  // The tests create all settings themselves.
  for (const row of sandbox.store(1).all('setting')) sandbox.store(1).remove('setting', row[keyOf('setting')])
  server = await sandbox.listen()
  tabs = []
  browser++
  vi.spyOn(console, 'error').mockReturnValue()
  // Without a replacement the spy lets requests through to the sandbox and only records them for
  // `requests`.
  vi.spyOn(globalThis, 'fetch')
})
afterEach(async () => {
  // Also closes tabs that a test has already closed, so closing twice must do no harm.
  for (const tab of tabs) tab.close()
  await server.close()
})

/** Opens a tab of the current browser: its own connection to the shared database and its own epics. */
async function openTab() {
  const db = await openDatabase(`browser ${browser}`)
  await ensureUserMetaDoc(db)
  const { dispatch, actions } = createActionStore()
  const graphQLClient = new ApolloClient({
    cache: new InMemoryCache(),
    link: new HttpLink({
      uri: `${server.origin}/graphql`,
      // Reads the user anew for each request, so that a renewed token is used without building a
      // new client.
      fetch: async (url, options) => {
        const { user } = (await db.getLocal('usermeta')) ?? {}
        return fetch(url, {
          ...options,
          headers: { 'content-type': 'application/json', authorization: `bearer ${user?.token}` },
        })
      },
    }),
  })
  const epics = startSessionEpics(actions, { db })
  const tab = {
    db,
    dispatch: (action: UserAction) => dispatch(action),
    refreshUser: () => dispatch(refreshUserAction(1, graphQLClient)),
    user: async () => (await db.getLocal('usermeta'))?.user,
    close() {
      epics.unsubscribe()
      db.close()
    },
  }
  tabs.push(tab)
  return tab
}

/**
 * Logs in directly at the sandbox instead of over HTTP, so this never shows up in the counted
 * requests. Storing the user in the shared database signs in all tabs at once.
 */
async function signIn(db: LocalDatabase, username = 'demo@musterwerk.example', password = 'demo') {
  const { body } = sandbox.sessions.login({ username, passwordHash: md5(password) }) as { body: unknown }
  const user = { ...(body as SessionUser), email: username, baseUrl: server.origin }
  await db.modifyLocal('usermeta', () => ({ user }))
  return user
}

/** What tabs need to continue the session of the demo user. */
const endedUser = () => ({ benutzerCode: 1, email: 'demo@musterwerk.example', baseUrl: server.origin })

/** Counts the requests of all tabs that contain a text. */
const requests = (part: string) =>
  vi
    .mocked(fetch)
    .mock.calls.filter(([url, options]) => `${options?.method} ${String(url)} ${options?.body}`.includes(part)).length

/**
 * Changes only the server. A tab sees the setting after its next pull.
 */
const putSetting = (name: string, value: string, userCode = 1) =>
  sandbox.store(1).put('setting', { id: `${name}|${userCode}`, name, value, settingType: 'PERSONAL', userCode })

describe('signing in and out', () => {
  test('all tabs and later visits know the user, and signing out in one tab deletes everything', async () => {
    const [first, second] = [await openTab(), await openTab()]
    putSetting('tnw2.mine', '1')
    await signIn(first.db)
    first.dispatch(changeTenantAction(1))
    // The second tab never chose a tenant. It finds the setting because the first one writes what
    // it pulls to the shared database.
    const settings = second.db.tenantCollection(1, 'setting')
    await eventually(async () => expect(await settings.find()).toMatchObject([{ name: 'tnw2.mine' }]))
    first.close()
    expect((await (await openTab()).user())?.benutzerCode).toBe(1)

    // Listens before the logout is dispatched, and skips the documents that still have a user.
    const heard = firstValueFrom(second.db.local$('usermeta').pipe(skipWhile((document) => !!document?.user)))
    ;(await openTab()).dispatch(logoutAction())
    expect(await heard).toEqual({ hasSignedOut: true })
    expect(await settings.find()).toEqual([])
    // With a checkpoint left behind, the next session would ask only for newer rows and miss the
    // deleted ones.
    expect(await settings.getCheckpoint()).toBeUndefined()
  })

  test('signing out works even when the local data cannot be deleted', async () => {
    const { db, dispatch, user } = await openTab()
    await signIn(db)
    // Only the deletion fails. The user must disappear all the same, and the failure is logged
    // once.
    vi.spyOn(db, 'clear').mockRejectedValue(new Error('disk full'))
    dispatch(logoutAction())
    await eventually(async () => expect(await user()).toBeUndefined())
    expect(console.error).toHaveBeenCalledTimes(1)
  })

  test('a reload of the user never overwrites another user', async () => {
    const { db, refreshUser, user } = await openTab()
    await signIn(db)
    sandbox.store(1).put('user', { code: 1, vorname: 'Dorothea', telefon: '+49 651 1' })
    refreshUser()
    await eventually(async () => expect(await user()).toMatchObject({ firstName: 'Dorothea', phone: '+49 651 1' }))

    sandbox.store(1).put('user', { code: 1, vorname: 'Zu spät' })
    // Holds the answer back for 100 ms, so that the user changes while the reload is under way.
    // The pause of 200 ms below outlasts it, so the late answer has had its chance to overwrite
    // Bert.
    sandbox.controls.fault({ on: 'GetCurrentUser', delay: 100 })
    refreshUser()
    await db.modifyLocal('usermeta', (document) => ({
      user: { ...document!.user!, benutzerCode: 2, firstName: 'Bert' },
    }))
    await pause(200)
    expect(await user()).toMatchObject({ benutzerCode: 2, firstName: 'Bert' })
  })
})

describe('the token', () => {
  test('is renewed once for all refused requests of all tabs', async () => {
    const [first, second] = [await openTab(), await openTab()]
    const { token } = await signIn(first.db)
    // Twenty calls, ten per tab, name the same refused token. All must get the one new token that
    // is also stored, at the cost of a single PUT request.
    const renewed = await Promise.all(
      [first, second].flatMap(({ db }) => Array.from({ length: 10 }, () => refreshToken(db, token))),
    )
    expect(new Set(renewed).size).toBe(1)
    expect(renewed[0]).toBe((await second.user())?.token)
    expect(renewed[0]).not.toBe(token)
    expect(requests('PUT')).toBe(1)
  })

  test('is renewed once even if the browser offers no locks and the server is slow', async () => {
    const [first, second] = [await openTab(), await openTab()]
    const { token } = await signIn(first.db)
    // Makes the import below load a second copy of the module, which shares no variables with the
    // first, just like the code in two real tabs. They can then agree only through what tabs have
    // in common.
    vi.resetModules()
    const otherTab = await import('./tokenRefresh.ts')
    // Longer than a tab waits for the answer of a closed one.
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', delay: 2500 })
    const renewed = await Promise.all([refreshToken(first.db, token), otherTab.refreshToken(second.db, token)])
    expect(renewed).toEqual([(await first.user())?.token, (await first.user())?.token])
    expect(renewed[0]).not.toBe(token)
    expect(requests('PUT')).toBe(1)
    // Once the renewal is over, the document holds the user and nothing else.
    expect(await first.db.getLocal('usermeta')).toEqual({ user: await first.user() })
  })

  test('is deleted when the server refuses to renew it, and every tab learns that the user did not sign out', async () => {
    const [first, second] = [await openTab(), await openTab()]
    const { token } = await signIn(first.db)
    sandbox.controls.endSessions()
    expect(await refreshToken(first.db, token)).toBeUndefined()
    // The second tab reads this from the shared database. The document differs from the one after
    // signing out, which has only hasSignedOut, and it keeps who the user was but no token.
    expect(await second.db.getLocal('usermeta')).toEqual({ isRefused: true, isAccident: false, endedUser: endedUser() })
  })

  test('counts as lost by accident when the answer that renewed it never arrived', async () => {
    const { db } = await openTab()
    const { token } = await signIn(db)
    // The server handles this renewal, but the tab never learns the new token. The 502 answers
    // then make the first call give up and keep the old one. Only the second call is refused, and
    // since an answer had been lost before, the refusal counts as an accident.
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', lost: true })
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', status: 502, times: 2 })
    expect(await refreshToken(db, token)).toBeUndefined()
    expect((await db.getLocal('usermeta'))?.user?.token).toBe(token)
    expect(await refreshToken(db, token)).toBeUndefined()
    expect(await db.getLocal('usermeta')).toEqual({ isRefused: true, isAccident: true, endedUser: endedUser() })
  })

  test('counts as lost by accident when the tab that renewed it was closed before the answer', async () => {
    const [closing, other] = [await openTab(), await openTab()]
    const { token } = await signIn(closing.db)
    vi.resetModules()
    const otherTab = await import('./tokenRefresh.ts')
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', delay: 200 })
    const renewal = refreshToken(closing.db, token)
    // The request must be on its way before the tab closes; otherwise the server would not have
    // renewed anything yet.
    await eventually(() => expect(requests('PUT')).toBe(1))
    closing.close()
    expect(await renewal).toBeUndefined()
    const begun = Date.now()
    expect(await otherTab.refreshToken(other.db, token)).toBeUndefined()
    expect(Date.now() - begun, 'the other tab notices the end of the closed one').toBeLessThan(5000)
    expect(await other.db.getLocal('usermeta')).toEqual({ isRefused: true, isAccident: true, endedUser: endedUser() })
  })

  test.each([
    ['a lost answer is requested again', 1],
    ['an unreachable server changes nothing', 9],
  ])('%s', async (_, times) => {
    const { db, user } = await openTab()
    const { token } = await signIn(db)
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', status: 503, times })
    const renewed = await refreshToken(db, token)
    // With one failure the repeated request brings a new token. With nine the call gives up with
    // undefined, and the stored token stays as it was.
    expect(renewed === undefined).toBe(times > 1)
    expect((await user())?.token).toBe(renewed ?? token)
  })

  test.each([
    ['refusing an outdated refresh token does not sign out the new user', () => sandbox.controls.endSessions()],
    ['a new token pair does not go to another user', () => {}],
  ])('%s', async (_, prepare) => {
    const { db, user } = await openTab()
    const { token, benutzerCode, baseUrl } = await signIn(db)
    // The first case ends the sessions, so the server refuses the renewal; the second lets it
    // succeed. Neither outcome may touch the user who signs in meanwhile.
    prepare()
    sandbox.controls.fault({ on: '/api/Auth/RefreshToken', delay: 100 })
    const refresh = refreshToken(db, token)
    // Half of the delay: the renewal has begun but is not answered when the other user is stored.
    await pause(50)
    const other = { ...(await user())!, benutzerCode: 2, token: 'new', refreshToken: 'new too' }
    await db.modifyLocal('usermeta', () => ({ user: other }))
    // refreshToken returns the token that is stored by now, whoever it belongs to. refreshTokenOf
    // also compares the user and gives nothing here.
    expect(await refresh).toBe('new')
    expect(await user()).toEqual(other)
    // The requests of the first user must not get the token of the second.
    expect(await refreshTokenOf({ benutzerCode, baseUrl }, db, token)).toBeUndefined()
  })
})

describe('the replication', () => {
  test('runs in one tab per tenant, continues where it stopped, and moves to another tab when that one closes', async () => {
    const [first, second] = [await openTab(), await openTab()]
    await signIn(first.db)
    first.dispatch(changeTenantAction(1))
    second.dispatch(changeTenantAction(1))
    const settings = second.db.tenantCollection(1, 'setting')
    await eventually(async () => expect(await settings.getCheckpoint()).toBeDefined())
    // Gives the second tab time for a request of its own, which must not come.
    await pause(50)
    expect(requests('ReplicateSettings')).toBe(1)

    putSetting('tnw2.new', '1')
    // Leaving the tenant ends the first tab's replication of it. The second tab takes over and
    // pulls at once, which brings the new setting.
    first.dispatch(changeTenantAction(2))
    await eventually(async () => expect(await settings.find()).toMatchObject([{ name: 'tnw2.new' }]))
    const [{ updateTime }] = (await settings.find()) as [SettingDocument]
    // The checkpoint is the update time of the newest row, from which the next pull continues.
    expect(await settings.getCheckpoint()).toEqual({ syncDate: updateTime })
    await eventually(async () =>
      expect(await first.db.tenantCollection(2, 'layout').find()).toMatchObject([{ tenant: 2 }, {}, {}]),
    )
  })

  test('renews an expired token, but only once if the query is refused again', async () => {
    // RxJS timers run on setInterval, so the waiting times of the replication can be skipped,
    // while `pause` still takes real time because setTimeout is not faked.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    const { db, dispatch } = await openTab()
    await signIn(db)
    sandbox.controls.expireTokens()
    sandbox.controls.fault({ on: 'ReplicateLayouts', status: 401, times: 99 })
    dispatch(changeTenantAction(1))
    const settings = db.tenantCollection(1, 'setting')
    await eventually(async () => expect(await settings.getCheckpoint()).toBeDefined())
    for (const _ of [1, 2, 3]) {
      // The pull must have failed and started its retry timer before the clock moves, or the step
      // would skip nothing.
      await pause(100)
      vi.advanceTimersByTime(5_000)
    }
    // The first pull asks twice, with the expired and with the renewed token. Each of the three
    // retries asks once, because the renewed token is known to be refused: 2 + 3 = 5.
    await eventually(() => expect(requests('ReplicateLayouts')).toBe(5))
    expect(requests('PUT')).toBe(1)
    vi.useRealTimers()
  })

  test('repeats every two minutes, and five seconds after a failure', async () => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    const { db, dispatch } = await openTab()
    await signIn(db)
    sandbox.controls.fault({ on: 'ReplicateSettings', status: 500 })
    dispatch(changeTenantAction(1))
    await eventually(() => expect(requests('ReplicateSettings')).toBe(1))
    const settings = db.tenantCollection(1, 'setting')
    // A failed pull stores no checkpoint, so the retry starts from the same position.
    expect(await settings.getCheckpoint()).toBeUndefined()
    await pause(50)
    vi.advanceTimersByTime(5_000)
    await eventually(async () => expect(await settings.getCheckpoint()).toBeDefined())
    await pause(50)
    // Counted only now, so that the failed request and its retry do not matter for the two-minute
    // step.
    const asked = requests('ReplicateSettings')
    vi.advanceTimersByTime(120_000)
    await eventually(() => expect(requests('ReplicateSettings')).toBe(asked + 1))
    vi.useRealTimers()
  })

  test('repeats when another tab opens, and never requests a tenant that the user does not belong to', async () => {
    const [first, second] = [await openTab(), await openTab()]
    await signIn(first.db, 'ein-mandant@musterwerk.example')
    first.dispatch(changeTenantAction(1))
    const settings = first.db.tenantCollection(1, 'setting')
    await eventually(async () => expect(await settings.getCheckpoint()).toBeDefined())
    // Stored under this user's own code, as the default of 1 belongs to the demo user.
    putSetting('tnw2.new', '1', (await first.user())!.benutzerCode)
    // The clock is real here and `eventually` gives up after ten seconds, so the regular repeat
    // after two minutes cannot be what brings the setting.
    second.dispatch(changeTenantAction(1))
    await eventually(async () => expect(await settings.find()).toMatchObject([{ name: 'tnw2.new' }]))

    const asked = requests('ReplicateSettings')
    first.dispatch(changeTenantAction(2))
    second.dispatch(changeTenantAction(2))
    // A request that must not happen cannot be awaited, so the test leaves time for one and
    // compares the counts.
    await pause(200)
    expect(requests('ReplicateSettings')).toBe(asked)
  })

  test('discards an answer that arrives after signing out', async () => {
    const { db, dispatch } = await openTab()
    await signIn(db)
    putSetting('tnw2.secret', '1')
    sandbox.controls.fault({ on: 'ReplicateSettings', delay: 100 })
    dispatch(changeTenantAction(1))
    // Signing out earlier could prevent the request altogether, and then no late answer would be
    // tested.
    await eventually(() => expect(requests('ReplicateSettings')).toBe(1))
    dispatch(logoutAction())
    await pause(200)
    expect(await db.tenantCollection(1, 'setting').find()).toEqual([])
  })

  test('does not overwrite a local change with an older answer', async () => {
    const { db, dispatch } = await openTab()
    await signIn(db)
    putSetting('tnw2.order', '"old"')
    putSetting('tnw2.other', '1')
    const changed = { name: 'tnw2.order', settingType: 'PERSONAL', value: '"new"', isUnsent: true } as const
    const settings = db.tenantCollection(1, 'setting')
    // The unsent change is stored before the first pull, whose answer still holds "old" for the
    // same name.
    await settings.upsert([changed])
    dispatch(changeTenantAction(1))
    // The other setting shows that the answer has been stored, so "new" has really survived it.
    await eventually(async () => expect(await settings.find()).toMatchObject([changed, { name: 'tnw2.other' }]))
  })
})

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** A longer limit, because a shared machine can be slow. */
const eventually = (check: () => Promise<void> | void) => vi.waitFor(check, { timeout: 10_000 })
