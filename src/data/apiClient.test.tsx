/*
 * Tests the API client against a sandbox server: how it batches requests, renews tokens, separates
 * tenants and reports errors. One session serves all tests; they provoke failures through its
 * controls or by replacing `fetch`, `WebSocket` or `setTimeout`. What the user would see is read
 * from the notices, and what is sent from a recorder around `fetch`. Most queries bypass the cache
 * with `no-cache`, so that they really reach the network.
 */
import { gql } from '@apollo/client'
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { closeNotice, useNotices } from '../core/notify.ts'
import { useTenant } from '../core/tenant.tsx'
import { startTestSession, type TestSession } from './testSession.tsx'
import { useDataProvider } from './useDataProvider.ts'

/**
 * Shared by all tests, so records put into the sandbox remain for the later ones.
 */
let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
})
afterAll(() => session.stop())
// The tests provoke errors on purpose, whose output would clutter the console.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
// Leftover faults or an open notice would otherwise show up in the next test.
afterEach(() => {
  session.sandbox.faults.clear()
  closeNotice()
})

const USERS = gql`query Users { getBenutzer { total } }`
const CUSTOMERS = gql`query Customers { getKunden { total } }`

/**
 * Returns the notices as pairs of text and whether an error is attached. The list is truthy even
 * when empty, so the wait ends as soon as the wrapper renders its children. Tests call this before
 * they set a fault, so that opening the page does not run into it.
 */
async function openPage() {
  const { result } = renderHook(() => useNotices().map(({ text, error }) => [text, !!error]), {
    wrapper: session.wrapper,
  })
  await waitFor(() => expect(result.current).toBeTruthy())
  return result
}

/** Records the operations and headers of every request from now on. */
function watchRequests() {
  const sent: { operations: string[]; headers: Headers }[] = []
  // Has to be kept before the spy replaces it, because the spy passes requests on to it.
  const send = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    // A batch has an array as its body and a single request an object; wrapping and `flat` turn
    // both into a list of names.
    if (String(input).endsWith('/graphql'))
      sent.push({
        operations: [JSON.parse(String(init?.body))].flat().map(({ operationName }) => operationName),
        headers: new Headers(init?.headers),
      })
    return send(input, init)
  })
  return sent
}

it("batches simultaneous queries and sends the user's token and tenant", async () => {
  await openPage()
  const sent = watchRequests()
  // Turns off deduplication, since otherwise equal queries sent at the same time could be merged
  // and the count of requests would be wrong.
  const ask = (query: typeof USERS, batch?: boolean | string) =>
    session.client.query({ query, fetchPolicy: 'no-cache', context: { batch, queryDeduplication: false } })
  // Five queries make three requests: the two without `batch` go together, the one with `false`
  // goes alone, and the two with the key `x` share another. The result is sorted because the order
  // of the requests does not matter.
  await Promise.all([ask(USERS), ask(CUSTOMERS), ask(USERS, false), ask(CUSTOMERS, 'x'), ask(USERS, 'x')])
  expect(sent.map(({ operations }) => operations.join()).sort()).toEqual([
    'Customers,Users',
    'Users',
    'Users,Customers',
  ])
  expect(Object.fromEntries(sent[0]!.headers)).toMatchObject({
    accept: 'application/json',
    authorization: expect.stringMatching(/^bearer /),
    'x-tarnwell-mandant': '1',
    'x-tarnwell-apiurl': session.origin,
    'x-tarnwell-timezone': expect.stringMatching(/^[+-]\d\d:\d\d$/),
  })
})

it('renews a refused token once and repeats the request', async () => {
  await openPage()
  const sent = watchRequests()
  // Makes the server refuse the token that the client still holds.
  session.sandbox.controls.expireTokens()
  const answers = await Promise.all([
    session.client.query({ query: USERS, fetchPolicy: 'no-cache' }),
    session.client.query({ query: CUSTOMERS, fetchPolicy: 'no-cache', context: { batch: false } }),
  ])
  expect(answers.map(({ data }) => Object.values(data as object)[0].total > 0)).toEqual([true, true])
  // Two requests are refused and two repeated. They are separate requests because one has batching
  // turned off.
  expect(sent).toHaveLength(4)
  // Both repeats carry the same token, so the simultaneous refusals did not each lead to a token
  // of their own.
  expect(new Set(sent.slice(2).map(({ headers }) => headers.get('authorization'))).size).toBe(1)
})

it('shows no records of one tenant in another', async () => {
  // Both tenants now have a customer with the code 1, so a cache shared between them would mix up
  // the two.
  session.sandbox.controls.put('customer', { code: 1, name: 'Nur in zwei' }, 2)
  const { result } = renderHook(
    () => ({
      tenant: useTenant(),
      rows: useDataProvider({ entity: 'customer', data: { name: null }, filter: [{ id: { $eq: 1 } }] }),
    }),
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current?.rows.data).toHaveLength(1))
  const seen = new Set<string>()
  const before = result.current.rows.data[0]!.name
  act(() => result.current.tenant.setActiveTenant(2))
  await waitFor(() => {
    // Collects names from the moment the new tenant is active, over all polls, so that an old row
    // that is visible just briefly is caught as well.
    if (result.current?.tenant.activeTenant === 2) for (const row of result.current.rows.data) seen.add(row!.name)
    expect(seen).toContain('Nur in zwei')
  })
  expect(seen).not.toContain(before)
})

it('sends requests to the tenant that they were started in, even after switching to another', async () => {
  const { result } = renderHook(() => useTenant(), { wrapper: session.wrapper })
  await waitFor(() => expect(result.current?.activeTenant).toBe(1))
  // Keeps the client of the first tenant; `session.client` is read again after the switch.
  const first = session.client
  act(() => result.current.setActiveTenant(2))
  await waitFor(() => expect(result.current?.activeTenant).toBe(2))
  const sent = watchRequests()
  await Promise.all([first, session.client].map((client) => client.query({ query: USERS, fetchPolicy: 'no-cache' })))
  expect(new Set(sent.map(({ headers }) => headers.get('x-tarnwell-mandant')))).toEqual(new Set(['1', '2']))
})

it('tells that live changes are missing only while the server answers other requests', async () => {
  let attempts = 0
  // Counts the attempts to connect and directs them to a port where no server is expected, so that
  // live changes stay unavailable while normal requests still work.
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(_: string, protocol: string) {
        super('ws://localhost:1', protocol)
        attempts++
      }
    },
  )
  const page = await openPage()
  // Shortens the delays between the attempts.
  const wait = setTimeout
  // Divides delays by 500, so a second takes 2 ms. `wait` holds the real function, without which
  // the mock would call itself.
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(((task: () => void, time = 0) =>
    wait(task, time / 500)) as typeof setTimeout)
  const ask = () => act(() => session.client.query({ query: USERS, fetchPolicy: 'no-cache' }).catch(() => {}))
  // Counts from the attempts made so far, so that each call waits for further ones.
  const triesAgain = (times: number) => {
    const goal = attempts + times
    return act(() => vi.waitFor(() => expect(attempts).toBeGreaterThanOrEqual(goal), 5000))
  }
  const note = [expect.stringContaining('Änderungen Ihrer Kollegen'), false]

  session.sandbox.controls.fault({ on: 'getBenutzer', status: 502 })
  await ask()
  // The subscription is what makes the client open a socket. Its error is ignored, as the notice
  // is what counts here.
  const subscription = session.client.subscribe({ query: gql`subscription { x }` }).subscribe({ error: () => {} })
  await triesAgain(5)
  // The other request failed too, so the whole server seems unreachable and the note about live
  // changes would mislead.
  expect(page.current).not.toContainEqual(note)
  await ask()
  await triesAgain(4)
  expect(page.current).toContainEqual(note)
  // Ends the attempts before the real `WebSocket` returns for the following tests.
  subscription.unsubscribe()
  vi.unstubAllGlobals()
})

describe('an error', () => {
  const UNREACHABLE = 'Ups, etwas ist schiefgelaufen. Bitte versuchen Sie es noch einmal.'
  // Each case has a name, the fault to set and the expected notices. True in a notice means that
  // it carries an error, which the user can report.
  it.each([
    ['that the requesting screen handles shows no message', { code: 'FILE_NOT_FOUND' }, []],
    [
      'with its own text shows that text',
      { code: 'USER_RIGHTS' },
      [['Sie dürfen die Zeitkarte von diesem Benutzer nicht sehen.', false]],
    ],
    ['with an unknown code can be reported', { code: 'KAPUTT' }, [[UNREACHABLE, true]]],
    ['of the whole server can be reported', { status: 500 }, [[UNREACHABLE, true]]],
  ])('%s', async (_, fault, messages) => {
    const page = await openPage()
    session.sandbox.controls.fault({ on: 'getBenutzer', ...fault })
    // The query has to reject in every case, even where a notice is shown, so that the caller
    // learns of the failure.
    await act(() => expect(session.client.query({ query: USERS, fetchPolicy: 'no-cache' })).rejects.toThrow())
    expect(page.current).toEqual(messages)
  })

  it('of a change without the right for it does not speak of seeing a time card', async () => {
    const page = await openPage()
    // The same code as for the query above, but a mutation has to lead to a more general text.
    session.sandbox.controls.fault({ on: 'deleteEntity', code: 'USER_RIGHTS' })
    const mutation = gql`mutation { deleteEntity(objectType: KUNDE, keys: ["1"]) { deletedRecords } }`
    await act(() => expect(session.client.mutate({ mutation })).rejects.toThrow())
    expect(page.current).toEqual([[expect.stringMatching(/^Sie haben nicht die entsprechenden Rechte/), false]])
  })

  it('shows one message for a batch, and none when the connection fails', async () => {
    const page = await openPage()
    const ask = () =>
      Promise.allSettled([USERS, CUSTOMERS].map((query) => session.client.query({ query, fetchPolicy: 'no-cache' })))
    // Rejecting one `fetch` is enough to fail both queries, since they travel in one batch.
    vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
    await act(ask)
    expect(page.current).toEqual([])
    // The fault names one of the two queries, but its status applies to the whole response. So
    // both fail, and still one message appears.
    session.sandbox.controls.fault({ on: 'getBenutzer', status: 500 })
    await act(ask)
    expect(page.current).toEqual([[UNREACHABLE, true]])
  })

  it('of a mutation while offline asks for the connection, once', async () => {
    const page = await openPage()
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
    const send = () => session.client.mutate({ mutation: gql`mutation { resetAppearance }` }).catch(() => {})
    await act(send)
    // The second failure must not add another notice.
    await act(send)
    expect(page.current).toEqual([['Sind Sie mit dem Internet verbunden?', false]])
  })

  // The second body is valid JSON in the form of a batch, but lacks the rows that the query asked
  // for. It has to count as an error and not as an empty list.
  it.each([
    ['no JSON', '<html>Wartung</html>'],
    ['no rows', '[{"data":{"getKunden":{"total":null}}}]'],
  ])('appears when the answer has %s, and the rows stay', async (_, body) => {
    const { result } = renderHook(
      () => ({
        list: useDataProvider({ entity: 'customer', data: { name: null } }),
        messages: useNotices().map(({ text }) => text),
      }),
      { wrapper: session.wrapper },
    )
    await waitFor(() => expect(result.current?.list.data.length).toBeGreaterThan(0))
    const rows = result.current.list.data
    // Replaces just the next answer, after the list has loaded normally.
    vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(body))
    await act(() => expect(result.current.list.refetch()).rejects.toThrow())
    expect(result.current.list).toMatchObject({ loading: false, pending: false })
    // `toBe` demands the same array, not an equal one: the failed request must leave the list
    // untouched.
    expect(result.current.list.data).toBe(rows)
    expect(result.current.messages).toEqual([UNREACHABLE])
  })
})
