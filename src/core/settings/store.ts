import { type ApolloClient, gql } from '@apollo/client'
import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { combineLatest, switchMap } from 'rxjs'
import { isEqual } from '../../lib/equal.ts'
import { createListeners } from '../../lib/listeners.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import type { Collection, SettingDocument } from '../database.ts'
import {
  buildSettingKey,
  type ParsedSetting,
  parseStoredSetting,
  type SettingDescriptor,
  type SettingScope,
  settingTypeOf,
} from './descriptor.ts'
import { mergeValues } from './mergeValues.ts'

/** Grouped by scope and name. The maps are immutable: every change creates new ones. */
type SettingValues = Record<SettingScope, ReadonlyMap<string, unknown>>
type Fetched = (ParsedSetting | null | undefined)[]
type Address = Pick<ParsedSetting, 'name' | 'scope'>
export type SettingsStore = ReturnType<typeof createSettingsStore>

/**
 * The settings of one user in one tenant. Reads come from memory. Writes apply locally first, then go to the server.
 */
export function createSettingsStore(
  tenant: number,
  collection: Collection<SettingDocument>,
  client: Pick<ApolloClient, 'mutate' | 'query'>,
) {
  const { subscribe, tell } = createListeners()
  const sendInOrder = serialQueue()
  let values: SettingValues | undefined
  let localWrites = 0
  /** Whether the stored settings have arrived from the server. */
  let isKnown = false
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve
  })
  /** The latest choice for each name, made before the stored settings arrived. */
  const early = new Map<string, ParsedSetting>()
  /** For each list with unsent changes: the latest of them, and the server's value on which they are based. */
  const unsentLists = new Map<string, { base: string; latest: SettingDocument }>()

  /** The number of changes that are being sent. */
  let sending = 0
  let isConnected = false
  let retry: ReturnType<typeof setTimeout> | undefined

  const getValue = () => values ?? noValues
  function change(next: SettingValues) {
    values = next
    tell()
  }

  function read(documents: SettingDocument[]) {
    // This answer is older than the write in progress, which triggers another read.
    if (localWrites) return
    const next = { user: new Map(), tenant: new Map(), global: new Map(), 'global-tenant': new Map() }
    for (const document of documents) {
      const setting = parseStoredSetting(document, { tenant })
      if (!setting) continue
      const { scope, name, value } = setting
      const known = getValue()[scope].get(name)
      next[scope].set(name, isEqual(known, value) ? known : value)
    }
    change(next)
  }

  /**
   * Sends a change. The document stays marked as unsent until the server answers, and is sent again, by the next page if
   * this one closes.
   */
  async function send(unsent: SettingDocument, context: object = {}) {
    const { isUnsent, base, ...document } = unsent
    const { name, settingType, value } = document
    const isDeleted = value === DELETED
    const mutation = isDeleted ? DELETE_SETTING : SET_SETTING
    let isSent = false
    let isAnswered = true
    sending++
    try {
      await sendInOrder(async () => {
        if (base !== undefined) document.value = await withOtherDevices(unsent, context)
        isSent = true
        const setting = { name, personal: settingType === 'PERSONAL', ...(!isDeleted && { value: document.value }) }
        await client.mutate({ mutation, variables: { setting }, context: { batch: false, ...context } })
        const list = unsentLists.get(name)
        if (list?.latest === unsent) unsentLists.delete(name)
        else if (list) list.base = value
      })
    } catch (error) {
      isAnswered = isSent && CombinedGraphQLErrors.is(error)
      throw error
    } finally {
      sending--
      if (isAnswered) collection.replace(unsent, isDeleted ? undefined : document).catch(console.error)
      else retryLater()
    }
  }

  /** Adds what was changed in a list on other devices since the last replication. */
  async function withOtherDevices({ name, settingType, value, base = '[]' }: SettingDocument, context: object) {
    const { data } = await client.query<{ getSettings: SettingDocument[] }>({
      query: GET_SETTINGS,
      variables: { filterPrefix: name },
      fetchPolicy: 'no-cache',
      context,
    })
    const stored = data?.getSettings.find((setting) => setting.name === name && setting.settingType === settingType)
    if (!stored?.value) return value
    const known = unsentLists.get(name)?.base ?? base
    return JSON.stringify(mergeValues(JSON.parse(known), JSON.parse(value), JSON.parse(stored.value)))
  }

  function retryLater() {
    clearTimeout(retry)
    if (isConnected) retry = setTimeout(sendAgain, RETRY)
  }

  const sendAgain = () => void sendRest()
  /** Sends the changes that this page or the last one could not send. */
  async function sendRest() {
    const documents = await collection.find()
    if (sending) return retryLater()
    for (const document of documents) {
      if (!document.isUnsent) continue
      const { name, base } = document
      const list = unsentLists.get(name)
      if (base !== undefined && (!list || list.latest.value === document.value))
        unsentLists.set(name, { base: list?.base ?? base, latest: document })
      send(document, { background: true }).catch(() => {})
    }
  }

  async function writeLocally(write: Promise<void>) {
    localWrites++
    try {
      await write
    } catch (error) {
      console.error('A setting could not be kept in this browser.', error)
    } finally {
      localWrites--
    }
  }

  const toDocument = ({ name, scope, value }: ParsedSetting): SettingDocument => ({
    name: buildSettingKey({ name, scope, tenant }),
    settingType: settingTypeOf(scope),
    value: JSON.stringify(value ?? null),
  })
  const isStored = async ({ name, settingType }: SettingDocument) =>
    (await collection.find()).some((known) => known.name === name && known.settingType === settingType)
  async function keepAndSend(document: SettingDocument, before?: unknown) {
    const unsent: SettingDocument = { ...document, isUnsent: true }
    if (before !== undefined) {
      unsent.base = unsentLists.get(document.name)?.base ?? JSON.stringify(before)
      unsentLists.set(document.name, { base: unsent.base, latest: unsent })
    }
    void writeLocally(collection.upsert([unsent]))
    await send(unsent)
  }

  return {
    /** True until the collection has been read once. */
    isLoading: () => !values,
    getValue,
    subscribe,
    /** Follows the collection, which the replication and all tabs write to. Returns a function that stops it. */
    connect() {
      const following = combineLatest([collection.find$, collection.checkpoint$])
        // Reads the checkpoint again: the end of a session deletes it without a notification, but the page may stay
        // open.
        .pipe(switchMap(async ([documents]) => ({ documents, isWhole: !!(await collection.getCheckpoint()) })))
        .subscribe(({ documents, isWhole }) => {
          if (isWhole || !values) read(documents)
          isKnown ||= isWhole
          if (isKnown) arrive()
        })
      isConnected = true
      sendAgain()
      addEventListener('online', sendAgain)
      return () => {
        isConnected = false
        clearTimeout(retry)
        removeEventListener('online', sendAgain)
        following.unsubscribe()
      }
    },

    /** Resolves when the server has answered. A refused write stays in memory. */
    async setSetting(setting: ParsedSetting): Promise<void> {
      const document = toDocument(setting)
      const before = LISTS.has(setting.name) ? (getValue()[setting.scope].get(setting.name) ?? []) : undefined
      const isSeen = isKnown || (getValue()[setting.scope].has(setting.name) && !early.has(document.name))
      change(withSetting(getValue(), setting))
      if (!isSeen) {
        early.set(document.name, setting)
        await arrival
        // A stored value wins. Otherwise adding the first favourite to a list that has not loaded yet would delete all
        // others.
        if (early.get(document.name) !== setting || (await isStored(document))) return
        change(withSetting(getValue(), setting))
      }
      await keepAndSend(document, before)
    },
    /** Returns a setting to its default. Only the user's own settings can be deleted. */
    async deleteSetting({ name, scope }: Address): Promise<void> {
      if (scope !== 'user' && scope !== 'tenant')
        throw new Error(
          `Cannot edit setting "${name}" with scope "${scope}". Only setting with scope "user" or "tenant" can be edited.`,
        )
      change(withSetting(getValue(), { name, scope, value: undefined }))
      await keepAndSend({ ...toDocument({ name, scope, value: null }), value: DELETED })
    },
    /**
     * Takes over settings that were fetched outside the replication. Keeps local changes that were unsent at the time
     * of the request.
     */
    async syncSettings(fetched: Fetched | Promise<Fetched>) {
      const [known, settings] = await Promise.all([collection.find(), fetched])
      const unsent = new Set(known.flatMap(({ name, isUnsent }) => (isUnsent ? name : [])))
      const given = settings.filter((setting) => !!setting).filter((setting) => !unsent.has(toDocument(setting).name))
      change(given.reduce(withSetting, getValue()))
      void writeLocally(collection.upsert(given.map(toDocument)))
    },
  }
}

/** The delay before unsent changes are sent again, in ms. */
const RETRY = 10_000

/**
 * Marks a setting as deleted until the server has confirmed it. A stored value is never empty: even an empty text has
 * quotes.
 */
const DELETED = ''

/**
 * Settings with several entries that are changed on several devices, or by several users. Another device learns of a
 * change only minutes later.
 */
const LISTS = new Set([
  'favoriteLinks',
  'home.widgetLayouts',
  'files.widgetLayouts',
  'calendar.views',
  'Web.App.Favorites.Register',
  'StandardEMailTemplates',
  'simpleReportConf',
  'crystalReportOptGlobalConf',
  'crystalReportOptUserConf',
])

const noValues: SettingValues = { user: new Map(), tenant: new Map(), global: new Map(), 'global-tenant': new Map() }

/** An undefined value removes the setting. */
function withSetting(values: SettingValues, { scope, name, value }: ParsedSetting): SettingValues {
  const changed = new Map(values[scope])
  if (value === undefined) changed.delete(name)
  else changed.set(name, value)
  return { ...values, [scope]: changed }
}

const SET_SETTING = gql`
  mutation SetSetting($setting: InputSetting!) {
    setSetting(input: $setting) {
      name
      value
    }
  }
`
const GET_SETTINGS = gql`
  query GetSettings($filterPrefix: String) {
    getSettings(filterPrefix: $filterPrefix) {
      name
      value
      settingType
    }
  }
`
const DELETE_SETTING = gql`
  mutation DeleteSetting($setting: InputSetting!) {
    deleteSetting(setting: $setting)
  }
`

const reportedNames = new Set<string>()

/** Parses a stored value. Undefined when the default applies because nothing valid is stored. */
export function parseSetting<T>({ name, parseFn, defaultValue }: SettingDescriptor<T>, stored: unknown): T | undefined {
  // An empty object means that the user has not chosen anything.
  if (stored === undefined || isEqual(stored, {})) return undefined
  if (!parseFn) return stored === null && defaultValue !== null ? undefined : (stored as T)
  try {
    return parseFn(stored)
  } catch (error) {
    // Other programs write null where this one deletes the setting.
    if (stored === null) return undefined
    const { issues } = error as { issues?: { path?: { key: unknown }[]; message: string }[] }
    if (!issues) console.error(error)
    else if (!reportedNames.has(name)) {
      reportedNames.add(name)
      const lines = issues.map(({ path = [], message }) => ` - ${path.map(({ key }) => key).join(',')}: ${message}`)
      console.error([`UserSettings: Invalid value for setting "${name}".`, '', 'Issues:', ...lines].join('\n'))
    }
    return undefined
  }
}
