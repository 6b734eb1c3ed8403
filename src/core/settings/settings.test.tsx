/*
 * Checks the settings code from the stored name up to the React hook. The first three groups are
 * tables of pure input and output: names to and from their keys, stored values to valid ones, and
 * two changed lists to a merged one. The last group runs the real store on a local database, with
 * mocked functions in place of the server's query and mutation. Stores that are opened within one
 * test share that database, so a second store plays another tab or the next page. Each test there
 * gets a fresh database and reset mocks, and its stores are closed afterwards.
 */
import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { act, renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { shortId } from '../../lib/text.ts'
import { type LocalDatabase, openDatabase, type SessionUser, type SettingDocument } from '../database.ts'
import { SettingsCatalogue } from './catalogue.ts'
import { buildSettingKey, parseStoredSetting, type SettingDescriptor, type SettingScope } from './descriptor.ts'
import { mergeValues } from './mergeValues.ts'
import { SettingsContextProvider, useSetting } from './SettingsProvider.tsx'
import { createSettingsStore, parseSetting } from './store.ts'

describe('the name on the server', () => {
  it.each([
    ['favoriteLinks', 'user', 'tnw2.favoriteLinks', 'PERSONAL'],
    ['calendar.views', 'tenant', 'tnw2.t-3.calendar.views', 'PERSONAL'],
    ['simpleReportConf', 'global-tenant', 'tnw2.t-3.simpleReportConf', 'GLOBAL'],
    ['Kostenerfassung nur mit Projekt', 'global', 'Kostenerfassung nur mit Projekt', 'GLOBAL'],
    ['MsTeamsAvailable', 'user', 'MsTeamsAvailable', 'PERSONAL'],
  ] as const)('%s (%s) is stored as %s and read back', (name, scope, key, settingType) => {
    // The tenant is 3 in both directions, so a key built here must be recognised by the same
    // prefix. The text '8' comes back as the number 8 because stored values are decoded as JSON.
    expect(buildSettingKey({ name, scope, tenant: 3 })).toBe(key)
    expect(parseStoredSetting({ name: key, settingType, value: '8' }, { tenant: 3 })).toEqual({ name, scope, value: 8 })
  })

  // The prefix of tenant 3 ends with a dot, so "tnw2.t-30." does not match "tnw2.t-3.". A personal
  // key of tenant 30 then falls through to the general prefix and becomes a user setting named
  // "t-30.calendar.views". The list of unprefixed names counts only for personal records, which is
  // why a company record called MsTeamsAvailable gets the scope "global".
  it.each([
    ['tnw2.t-30.calendar.views', 'PERSONAL', { name: 't-30.calendar.views', scope: 'user' }],
    ['tnw2.t-5.simpleReportConf', 'GLOBAL', undefined],
    ['Web.App.Page_Zoom', 'PERSONAL', undefined],
    ['favoriteLinks', 'DEVICE' as 'GLOBAL', undefined],
    ['MsTeamsAvailable', 'GLOBAL', { name: 'MsTeamsAvailable', scope: 'global' }],
  ] as const)('ignores %s (%s) of another tenant or program', (name, settingType, expected) => {
    vi.spyOn(console, 'error').mockReturnValue()
    const parsed = parseStoredSetting({ name, settingType, value: '' }, { tenant: 3 })
    // An empty stored text decodes to null, so each recognised row gets that value. The `&&`
    // leaves undefined as it is for the rows that must be ignored.
    expect(parsed).toEqual(expected && { ...expected, value: null })
  })
})

describe('a stored value', () => {
  const entry = { id: '3', number: 'P-3', name: 'Umbau', lastUsed: 1 }
  // The columns are title, descriptor, stored value and result. Undefined as the result means that
  // the default applies. An empty object gives that before a parse function runs, whereas an empty
  // list is a real choice and is kept.
  it.each<[string, SettingDescriptor<unknown>, unknown, unknown]>([
    ['null where null is the default', SettingsCatalogue.lastBomVariant('offer'), null, null],
    ['null where null means no', SettingsCatalogue.projectTimeTrackingProjectMandatory(), null, null],
    ['null where the default is an object', SettingsCatalogue.mask({ entityType: 'customer' }), null, undefined],
    ['an empty home page', SettingsCatalogue.homeWidgetLayouts(), {}, undefined],
    ['an empty selection of details', SettingsCatalogue.fileSettings('customer'), {}, undefined],
    ['an empty list', SettingsCatalogue.vacationVisibleKinds(), [], []],
    ['an incomplete object', SettingsCatalogue.erpPositionsConfig('offer'), { visibility: [], width: {} }, undefined],
    ['an unknown key', SettingsCatalogue.fileSettings('customer'), { address: true, shoeSize: true }, undefined],
    ['some of the keys', SettingsCatalogue.fileSettings('customer'), { address: false }, { address: false }],
    ['texts and numbers', SettingsCatalogue.vacationVisibleKinds(), ['vacation', 7], ['vacation', 7]],
    ['an option outside the list', SettingsCatalogue.simpleReportSignatureConf(), { nameSource: 'manager' }, undefined],
    [
      'a history with unreadable entries',
      SettingsCatalogue.searchHistory(),
      { customer: {}, project: [7, entry] },
      { project: [entry] },
    ],
    [
      'absences with an unreadable person',
      SettingsCatalogue.absencePeople(),
      [{ name: 'Ina' }, { id: 2 }],
      [{ id: 2 }],
    ],
    ['an unknown kind', SettingsCatalogue.relevantWidgetVisibleViews(), ['task', 'fax'], ['task']],
    [
      'a filter of another kind',
      SettingsCatalogue.filterPickerEntities({ entityType: 'customer' }),
      [7, { key: 'a', query: { $eq: 1 } }],
      [{ key: 'a', query: { $eq: 1 } }],
    ],
    ['an unknown layout', SettingsCatalogue.fileViewMode(), { sm: 'list', xl: 'map' }, { sm: 'list' }],
    [
      'time templates without a number',
      SettingsCatalogue.timeTrackSettings(),
      { last: { show: true }, task: { show: false, count: 3 } },
      { task: { show: false, count: 3 } },
    ],
    [
      'a column without a width',
      SettingsCatalogue.erpPositionsConfig('offer'),
      { visibility: ['unit', null], order: [], width: { unit: 80, amount: null } },
      { visibility: ['unit'], order: [], width: { unit: 80 } },
    ],
    ['a calendar view without users', SettingsCatalogue.calendarViews(), [{ id: 'a', name: 'A' }], []],
    ['null where null is invalid', SettingsCatalogue.projectTimeTrackingShowProject(), null, undefined],
    ['a report without its logo width', SettingsCatalogue.simpleReportConf(), { senderName: 'A' }, undefined],
    ['a plain word', SettingsCatalogue.isOnPremiseEnvironment(), 'True', true],
    ['true, which the server never stores', SettingsCatalogue.isOnPremiseEnvironment(), true, false],
    ['the partial defaults of a travel receipt', SettingsCatalogue.travelReceiptDefaults(), { vat1: 19 }, { vat1: 19 }],
  ])('%s', (_, descriptor, stored, expected) => {
    // Invalid rows are logged, and each name with listed issues only once for as long as the
    // module is loaded. A test that counts such reports therefore needs a setting that has not
    // failed in an earlier row.
    vi.spyOn(console, 'error').mockReturnValue()
    expect(parseSetting(descriptor, stored)).toEqual(expected)
  })
})

describe('a list that was changed on two devices', () => {
  const [a, b, c] = ['a', 'b', 'c'].map((id) => ({ id }))
  // The columns after the title are base, mine, theirs and the result. In the second row, c is
  // dropped because theirs lacks it and mine left it unchanged, and a is not added again because
  // the base had it, so only b remains. Items without an id are matched by their index. In the
  // last row, the null of mine equals the missing base and so counts as unchanged, which lets the
  // 2 of theirs through.
  it.each([
    ['keeps what both have added', [a], [a, b], [a, c], [a, b, c]],
    ['keeps what either has removed away', [a, b, c], [b, c], [a, b], [b]],
    [
      'keeps a changed item that the other has removed',
      [a, b],
      [{ id: 'a', name: 'A' }, b],
      [b],
      [{ id: 'a', name: 'A' }, b],
    ],
    [
      'keeps the positions of widgets',
      [],
      [{ i: 'a', x: 0 }],
      [{ i: 'b', x: 1 }],
      [
        { i: 'a', x: 0 },
        { i: 'b', x: 1 },
      ],
    ],
    [
      'combines layouts that have no ids',
      [],
      [{}, { lg: [{ i: 'a' }] }],
      [{}, { lg: [{ i: 'b' }] }],
      [{}, { lg: [{ i: 'a' }, { i: 'b' }] }],
    ],
    [
      'combines the options of reports',
      { OFFER: [{ reportId: 5, options: [{ optionId: 1, value: true }] }] },
      { OFFER: [{ reportId: 5, options: [{ optionId: 1, value: false }] }] },
      {
        OFFER: [
          {
            reportId: 5,
            options: [
              { optionId: 1, value: true },
              { optionId: 2, value: true },
            ],
          },
        ],
      },
      {
        OFFER: [
          {
            reportId: 5,
            options: [
              { optionId: 1, value: false },
              { optionId: 2, value: true },
            ],
          },
        ],
      },
    ],
    [
      'combines folders',
      [{ id: 'f', links: [] }],
      [{ id: 'f', links: [a] }],
      [{ id: 'f', links: [b] }],
      [{ id: 'f', links: [a, b] }],
    ],
    [
      'combines the favourites of each entity',
      { offer: [1] },
      { offer: [1, 2] },
      { offer: [1], task: [3] },
      { offer: [1, 2], task: [3] },
    ],
    [
      'combines the first default templates that two administrators choose',
      [],
      { OFFER: 1, TICKET: null },
      { OFFER: null, TICKET: 2 },
      { OFFER: 1, TICKET: 2 },
    ],
  ])('%s', (_, base, mine, theirs, merged) => expect(mergeValues(base, mine, theirs)).toEqual(merged))
})

describe('in a screen', () => {
  let db: LocalDatabase
  const mutate = vi.fn()
  const query = vi.fn()
  // A new database name keeps documents of one test out of the next. The empty answer of the query
  // means that the server has no stored list, so a list is then sent as it was chosen, without
  // merging.
  beforeEach(async () => {
    db = await openDatabase(`settings ${shortId()}`)
    mutate.mockReset().mockResolvedValue({})
    query.mockReset().mockResolvedValue({})
  })
  // Holds the functions that disconnect the stores. A store left connected would still react to
  // the "online" event of a later test and add calls to the shared mutation mock.
  const opened = new Set<() => void>()
  afterEach(() => {
    for (const close of opened) close()
    opened.clear()
  })
  const user = { benutzerCode: 1, baseUrl: 'http://x' } as SessionUser
  const replicate = async (documents: SettingDocument[] = []) => {
    await db.modifyLocal('usermeta', () => ({ user }))
    await db.tenantCollection(3, 'setting').storePulled(documents, {}, user)
  }
  // Opens a store as a page would. With `isReplicated` false nothing has been pulled, so the store
  // does not yet regard the stored settings as known. The given value is written without the
  // unsent mark, so connecting does not send it.
  const store = async (value?: { name: string; value: string }, isReplicated = true) => {
    const collection = db.tenantCollection(3, 'setting')
    if (isReplicated) await replicate()
    if (value) await collection.upsert([{ ...value, settingType: 'PERSONAL' }])
    const settings = createSettingsStore(3, collection, { mutate, query })
    opened.add(settings.connect())
    // Until the first read of the collection, the store answers with empty maps.
    await vi.waitFor(() => expect(settings.isLoading()).toBe(false))
    return settings
  }
  const render = <T,>(settings: Awaited<ReturnType<typeof store>>, descriptor: () => SettingDescriptor<T>) =>
    renderHook(() => useSetting(descriptor()), {
      wrapper: ({ children }: { children: ReactNode }) => (
        <SettingsContextProvider value={settings}>{children}</SettingsContextProvider>
      ),
    })
  // Includes refused calls too, since the mock records a call before its promise is rejected.
  const sent = () => mutate.mock.calls.map(([{ variables }]) => variables.setting)

  it('a value applies immediately, is sent in order, and returns to its default when it is deleted', async () => {
    const settings = await store()
    const { result, rerender } = render(settings, SettingsCatalogue.listPreviewSize)
    const first = result.current
    rerender()
    expect(result.current).toBe(first)

    // Keeps the first mutation open, so that the second change has to wait in the queue until
    // `answer` is called.
    let answer = () => {}
    mutate.mockReturnValueOnce(new Promise<void>((resolve) => (answer = resolve)))
    // `void` hides the promise from `act`, which then stays synchronous. The next lines can check
    // the value while the server has not answered.
    act(() => void result.current.set({ width: 400 }))
    act(() => void result.current.set({ width: 500 }))
    expect(result.current.value).toEqual({ width: 500 })
    await vi.waitFor(() => expect(mutate).toHaveBeenCalledTimes(1))
    answer()
    await vi.waitFor(() => expect(mutate).toHaveBeenCalledTimes(2))
    const [name, personal] = ['tnw2.list.previewSize', true]
    expect(sent()).toEqual([400, 500].map((width) => ({ name, personal, value: JSON.stringify({ width }) })))

    await act(() => result.current.delete())
    expect(result.current.value).toEqual({ width: 320 })
    // A deletion is sent without a value. The local document is removed only after the answer and
    // without being awaited, hence the wait below.
    expect(sent().at(-1)).toEqual({ name, personal })
    await vi.waitFor(async () => expect(await db.tenantCollection(3, 'setting').find()).toEqual([]))
  })

  it('a change reaches other tabs, and other values keep their identity', async () => {
    const [mine, other] = [await store(), await store()]
    const { result } = render(other, SettingsCatalogue.favoriteLinks)
    await act(async () => {
      await mine.setSetting({ name: 'favoriteLinks', scope: 'user', value: [{ id: 'a' }] })
      await vi.waitFor(() => expect(other.getValue().user.get('favoriteLinks')).toEqual([{ id: 'a' }]))
    })
    const before = result.current
    expect(before.value).toEqual([{ id: 'a' }])
    await act(async () => {
      await mine.setSetting({ name: 'list.x.y', scope: 'tenant', value: 1 })
      await vi.waitFor(() => expect(other.getValue().tenant.get('list.x.y')).toBe(1))
    })
    // The second change makes the other store rebuild all its maps. It reuses the known object
    // where the content is equal, so the hook's result for the links stays the same.
    expect(result.current).toBe(before)
  })

  it('a refused write stays visible and does not stop the next one', async () => {
    const settings = await store()
    const { result } = render(settings, SettingsCatalogue.pageZoomLevel)
    mutate.mockRejectedValueOnce(new Error('offline'))
    await act(() => expect(result.current.set(90)).rejects.toThrow('offline'))
    expect(result.current.value).toBe(90)
    // Most callers do not await the result. The test runner would report an unhandled rejection.
    mutate.mockRejectedValueOnce(new Error('offline'))
    act(() => void result.current.set(100))
    await act(() => result.current.set(110))
    // The calls are 90, 100 and 110. The failed ones are due again only after 10 seconds, so they
    // add nothing here.
    expect(mutate).toHaveBeenCalledTimes(3)
  })

  it('a change is sent again when the connection is back', async () => {
    mutate.mockRejectedValueOnce(new TypeError('Failed to fetch'))
    const settings = await store()
    await expect(settings.setSetting({ name: 'Web.App.Page_Zoom', scope: 'user', value: 90 })).rejects.toThrow()
    // Triggers the sending at once. The timer of 10 seconds would be too slow for `waitFor`.
    dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(sent()).toHaveLength(2))
    expect(sent()[1]).toEqual(sent()[0])
  })

  it('the next page sends, once, what the last page could not send', async () => {
    mutate.mockRejectedValueOnce(new TypeError('Failed to fetch'))
    await expect((await store()).setSetting({ name: 'Web.App.Page_Zoom', scope: 'user', value: 90 })).rejects.toThrow()
    await store()
    await vi.waitFor(() => expect(sent()).toHaveLength(2))
    expect(sent()[1]).toEqual(sent()[0])
    // Waits until the document has lost its unsent mark, because the next store would otherwise
    // send it a third time.
    await vi.waitFor(async () =>
      expect(await db.tenantCollection(3, 'setting').find()).toEqual([
        { name: 'tnw2.Web.App.Page_Zoom', settingType: 'PERSONAL', value: '90' },
      ]),
    )
    await store()
    expect(sent()).toHaveLength(2)

    const settings = await store()
    mutate.mockRejectedValueOnce(new TypeError('Failed to fetch'))
    await expect(settings.deleteSetting({ name: 'Web.App.Page_Zoom', scope: 'user' })).rejects.toThrow()
    // The setting stays deleted even if the server still sends it.
    const next = await store()
    // A deletion that is still unsent is kept as an empty text, which is read as null. Once it is
    // confirmed, the entry is gone. Both count as falsy.
    expect(next.getValue().user.get('Web.App.Page_Zoom')).toBeFalsy()
    await vi.waitFor(async () => expect(await db.tenantCollection(3, 'setting').find()).toEqual([]))
    expect(sent().slice(2)).toEqual(Array(2).fill({ name: 'tnw2.Web.App.Page_Zoom', personal: true }))
  })

  it('favourites and calendar views of another device are kept, also after an outage', async () => {
    const name = 'tnw2.favoriteLinks'
    let stored = '["a","b"]'
    query.mockImplementation(async () => ({
      data: { getSettings: [{ name, settingType: 'PERSONAL', value: stored }] },
    }))
    mutate.mockImplementation(async ({ variables }) => void (stored = variables.setting.value))
    const settings = await store({ name, value: stored })
    const choose = (value: string[]) => settings.setSetting({ name: 'favoriteLinks', scope: 'user', value })
    // The other device has removed "a" and added "theirs". The first send stores b, mine, theirs;
    // the second adds "brief". After each send the base moves on to the choice just sent, so the
    // third send sees "brief" as removed by this user. With the old base it would return as an
    // addition of the other device.
    stored = '["b","theirs"]'
    // The user adds one and removes it again before the server has answered.
    await Promise.all([choose(['a', 'b', 'mine']), choose(['a', 'b', 'mine', 'brief']), choose(['a', 'b', 'mine'])])
    expect(JSON.parse(stored)).toEqual(['b', 'mine', 'theirs'])
    await vi.waitFor(() => expect(settings.getValue().user.get('favoriteLinks')).toEqual(['b', 'mine', 'theirs']))

    // The error hits the query before the mutation, so it does not count as an answer to the
    // write. The change stays unsent together with its base b, mine, theirs, from which the next
    // page can tell that "b" was removed here and "later" was added elsewhere.
    query.mockRejectedValueOnce(new CombinedGraphQLErrors({ errors: [{ message: 'Busy' }] }))
    await expect(choose(['mine', 'theirs', 'offline'])).rejects.toThrow()
    stored = '["b","mine","theirs","later"]'
    await store()
    await vi.waitFor(() => expect(JSON.parse(stored)).toEqual(['mine', 'theirs', 'offline', 'later']))
  })

  it('a choice made before the stored settings have arrived does not overwrite them', async () => {
    const settings = await store(undefined, false)
    const choose = (name: string, value: unknown) => settings.setSetting({ name, scope: 'user', value })
    await settings.syncSettings([{ name: 'views', scope: 'user', value: 1 }])
    // This name already has a value in memory, so the choice is sent without waiting for the
    // replication.
    await choose('views', 2)
    expect(sent()).toEqual([{ name: 'tnw2.views', personal: true, value: '2' }])

    const choices = [choose('links', ['new']), choose('zoom', 90), choose('zoom', 100)]
    expect(Object.fromEntries(settings.getValue().user)).toMatchObject({ links: ['new'], zoom: 100 })
    await replicate([{ name: 'tnw2.links', settingType: 'PERSONAL', value: '["old","older"]' }])
    await Promise.all(choices)
    // "links" is dropped because a stored value exists, and zoom 90 because 100 has replaced it as
    // the latest early choice.
    expect(sent().slice(1)).toEqual([{ name: 'tnw2.zoom', personal: true, value: '100' }])
    await vi.waitFor(() => expect(settings.getValue().user.get('links')).toEqual(['old', 'older']))
    // The arriving documents contain no zoom and replace all maps, so the store has to apply the
    // choice a second time.
    expect(settings.getValue().user.get('zoom')).toBe(100)
  })

  it('a page that stays open after the end of its session keeps all settings until they are loaded again', async () => {
    const settings = await store({ name: 'tnw2.links', value: '["old"]' })
    await db.clear({ isRefused: true })
    await settings.setSetting({ name: 'zoom', scope: 'user', value: 90 })
    // Gives the notifications of the collection time to arrive. Without a checkpoint they must not
    // be read, or "links" would vanish from memory.
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(Object.fromEntries(settings.getValue().user)).toEqual({ links: ['old'], zoom: 90 })
  })

  it('settings fetched outside the replication do not overwrite changes that are still being sent', async () => {
    const settings = await store()
    mutate.mockReturnValueOnce(new Promise(() => {}))
    void settings.setSetting({ name: 'a', scope: 'tenant', value: 'new' })
    // `syncSettings` finds unsent changes in the collection, so the document has to be there
    // first. The mutation never answers, which keeps it marked.
    await vi.waitFor(async () => expect(await db.tenantCollection(3, 'setting').find()).toHaveLength(1))
    await settings.syncSettings(['a', 'b'].map((name) => ({ name, scope: 'tenant', value: 'old' })))
    expect([...settings.getValue().tenant]).toEqual([
      ['a', 'new'],
      ['b', 'old'],
    ])
  })

  it('an invalid value counts as missing and is reported once; company options cannot be deleted', async () => {
    const report = vi.spyOn(console, 'error').mockReturnValue()
    const settings = await store({ name: 'tnw2.vacationTimeRange', value: '"decade"' })
    // Two separate renders parse the same invalid value, and the second must stay silent.
    for (let screen = 0; screen < 2; screen++)
      expect(render(settings, SettingsCatalogue.vacationTimeRange).result.current.value).toBe('month')
    expect(report).toHaveBeenCalledOnce()
    expect(report.mock.calls[0]?.[0]).toContain('UserSettings: Invalid value for setting "vacationTimeRange".')

    // The scope is checked before memory, collection or server are touched, so no mutation may
    // follow.
    for (const scope of ['global', 'global-tenant'] satisfies SettingScope[])
      await expect(settings.deleteSetting({ name: 'MS-Teams', scope })).rejects.toThrow(
        'Cannot edit setting "MS-Teams"',
      )
    expect(mutate).not.toHaveBeenCalled()
  })
})
