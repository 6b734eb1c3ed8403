import { type ReactNode, useSyncExternalStore } from 'react'
import { createListeners } from '../lib/listeners.ts'

type German = typeof import('./de.json')
type English = typeof import('./en.json')

/** The keys of all texts. An unknown key does not compile. */
export type TextKey = keyof German

/** The first parts of the keys, up to any dot: "ERROR", "COMMON.ERP". */
type TextGroup = GroupOf<TextKey>
type GroupOf<Key extends string> = Key extends `${infer First}.${infer Rest}`
  ? First | `${First}.${GroupOf<Rest>}`
  : never

export type Language = 'de' | 'en'

export interface TextOptions {
  /** Selects the plural form for every number except 1, and fills "{{count}}". */
  count?: number
  /** Selects the variant KEY_context if it exists. */
  context?: string
  [placeholder: string]: ReactNode
}

const STORAGE_KEY = 'tnw-language'
type Table<Key extends string> = () => Promise<{ default: Record<Key, string> }>
// The types ensure that each language has the keys of the other.
const load: { de: Table<keyof English>; en: Table<keyof German> } = {
  de: () => import('./de.json'),
  en: () => import('./en.json'),
}
/**
 * In the built page, `load` returns only the texts of the first load (`tools/firstLoad.ts`) and this the others. In
 * development both return all texts.
 */
const loadOthers = { de: () => import('./de.json?others'), en: () => import('./en.json?others') }

let current: Language = 'de'
/** At first only the words for a page whose texts cannot be loaded. */
let texts: Record<string, string> = {
  APP_CRASH_ALERT: 'Die Seite konnte nicht geladen werden. The page could not be loaded.',
  APP_CRASH_RELOAD: 'Neu laden · Reload',
}
let needsOthers = false
let hasOthers = false
const { subscribe, tell } = createListeners()

export const language = () => current

/** The language of the last visit, else the browser's first supported language, else German. */
export function preferredLanguage(): Language {
  const wanted = [localStorage.getItem(STORAGE_KEY), ...navigator.languages]
  return wanted.map((tag) => tag?.slice(0, 2)).find((tag): tag is Language => tag === 'de' || tag === 'en') ?? 'de'
}

/** Loads the texts of a language and shows them in all tabs. */
export async function setLanguage(next: Language) {
  const first = await load[next]()
  // Read only now: a screen that needs the other texts may have opened during the request.
  const others = needsOthers ? await loadOthers[next]() : undefined
  texts = { ...first.default, ...others?.default }
  hasOthers = !!others
  current = next
  localStorage.setItem(STORAGE_KEY, next)
  document.documentElement.lang = next
  tell()
}

/** Stores the user's choice first: if its texts cannot be loaded, the next page shows them. */
export async function chooseLanguage(next: Language) {
  localStorage.setItem(STORAGE_KEY, next)
  await setLanguage(next)
}

/** Called when the code of a screen outside the first load has arrived. `completeTexts` then loads its texts. */
export function needOtherTexts() {
  needsOthers = true
}

/** Loads the texts of the screens outside the first load if one of them is opened. Nothing on the page is redrawn. */
export async function completeTexts() {
  if (!needsOthers || hasOthers) return
  const shown = current
  const others = await loadOthers[shown]()
  // The language has changed during the request, and `setLanguage` has loaded its texts.
  if (current !== shown) return
  texts = { ...texts, ...others.default }
  hasOthers = true
}

globalThis.window?.addEventListener('storage', ({ key }) => {
  // After an update, the texts can be missing. The next page shows them.
  if (key === STORAGE_KEY && preferredLanguage() !== current) setLanguage(preferredLanguage()).catch(console.debug)
})

/** Returns the text with its placeholders, in the most specific form that exists. */
export function unfilledText(key: string, { count, context }: TextOptions = {}): string | undefined {
  const forms = count === undefined || count === 1 ? [''] : ['_plural', '']
  const keys = [...(context ? forms.map((form) => `${key}_${context}${form}`) : []), ...forms.map((form) => key + form)]
  const found = keys.find((one) => Object.hasOwn(texts, one))
  return found && texts[found]
}

export const fillPlaceholders = (template: string, values: TextOptions) =>
  template.replace(/\{\{\s*(\w+)\s*\}\}/g, (mark, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : mark,
  )

/** The text of a key in the current language. Components use `useT`, which redraws them when the language changes. */
export const t = (key: TextKey, options: TextOptions = {}): string => findText(key, options) ?? key

/**
 * For keys that are only known at run time, such as the titles of stored widgets. Undefined when there is no such text.
 */
export function findText(key: string, options: TextOptions = {}) {
  const template = unfilledText(key, options)
  return template === undefined ? undefined : fillPlaceholders(template, options)
}

/** The label of a server value such as a status or an error code. Undefined when it has none. */
export const textOf = (group: TextGroup, value: unknown, options?: TextOptions) =>
  findText(`${group}.${String(value)}`, options)

/** The name of a kind of record by its entity key; plural when the count is not 1. */
export const entityName = (entity: string, count = 1) => textOf('COMMON', entity.toUpperCase(), { count }) ?? entity

export const useLanguage = () => useSyncExternalStore(subscribe, language)

/** Returns `t` and redraws the component when the language changes. */
export function useT() {
  useLanguage()
  return t
}
