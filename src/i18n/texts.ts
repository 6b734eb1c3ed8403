import { type ReactNode, useSyncExternalStore } from 'react'
import { createListeners } from '../lib/listeners.ts'

type German = typeof import('./de.json')
type English = typeof import('./en.json')

/** Every text has a key; an unknown one does not compile. */
export type TextKey = keyof German

/** The beginnings of keys, up to one of their dots: "ERROR", "COMMON.ERP". */
type TextGroup = GroupOf<TextKey>
type GroupOf<Key extends string> = Key extends `${infer First}.${infer Rest}`
  ? First | `${First}.${GroupOf<Rest>}`
  : never

export type Language = 'de' | 'en'

export interface TextOptions {
  /** Picks the plural form for every number but 1, and fills "{{count}}". */
  count?: number
  /** Picks the variant KEY_context where there is one. */
  context?: string
  [placeholder: string]: ReactNode
}

const STORAGE_KEY = 'tnw-language'
type Table<Key extends string> = () => Promise<{ default: Record<Key, string> }>
// Each language must have the keys of the other.
const load: { de: Table<keyof English>; en: Table<keyof German> } = {
  de: () => import('./de.json'),
  en: () => import('./en.json'),
}
/** The built page begins with the texts that its first screens name (`tools/firstLoad.ts`); elsewhere these are all of them again. */
const loadOthers = { de: () => import('./de.json?others'), en: () => import('./en.json?others') }

let current: Language = 'de'
let texts: Record<string, string> = {}
let needsOthers = false
let hasOthers = false
const { subscribe, tell } = createListeners()

export const language = () => current

/** The language of the last visit, else the browser's first that we speak, else German. */
export function preferredLanguage(): Language {
  const wanted = [localStorage.getItem(STORAGE_KEY), ...navigator.languages]
  return wanted.map((tag) => tag?.slice(0, 2)).find((tag): tag is Language => tag === 'de' || tag === 'en') ?? 'de'
}

/** Loads the texts of a language and shows them everywhere, in the other tabs too. */
export async function setLanguage(next: Language) {
  const first = await load[next]()
  // Asked only now: a later screen may have come meanwhile.
  const others = needsOthers ? await loadOthers[next]() : undefined
  texts = { ...first.default, ...others?.default }
  hasOthers = !!others
  current = next
  localStorage.setItem(STORAGE_KEY, next)
  document.documentElement.lang = next
  tell()
}

/** For the screens that come later; nothing that is already drawn changes. */
export async function loadOtherTexts() {
  needsOthers = true
  const shown = current
  const others = await loadOthers[shown]()
  // A language that has come meanwhile has brought its own.
  if (current !== shown) return
  texts = { ...texts, ...others.default }
  hasOthers = true
}

/** Tries again what could not be fetched for a screen that is there. */
export async function completeTexts() {
  if (needsOthers && !hasOthers) await loadOtherTexts()
}

globalThis.window?.addEventListener('storage', ({ key }) => {
  if (key === STORAGE_KEY && preferredLanguage() !== current) void setLanguage(preferredLanguage())
})

/** The text with its placeholders, from the most special form of the key that there is. */
export function templateOf(key: string, { count, context }: TextOptions = {}): string | undefined {
  const forms = count === undefined || count === 1 ? [''] : ['_plural', '']
  const keys = [...(context ? forms.map((form) => `${key}_${context}${form}`) : []), ...forms.map((form) => key + form)]
  const found = keys.find((one) => Object.hasOwn(texts, one))
  return found && texts[found]
}

export const fillPlaceholders = (template: string, values: TextOptions) =>
  template.replace(/\{\{\s*(\w+)\s*\}\}/g, (mark, name: string) =>
    Object.hasOwn(values, name) ? String(values[name] ?? '') : mark,
  )

/** The text of a key in the current language. Components use `useT`, which draws them again when the language changes. */
export const t = (key: TextKey, options: TextOptions = {}): string => findText(key, options) ?? key

/** For keys that arrive as text, from a list's schema for example: undefined when there is no such text. */
export function findText(key: string, options: TextOptions = {}) {
  const template = templateOf(key, options)
  return template === undefined ? undefined : fillPlaceholders(template, options)
}

/** What a value of the server is called: a status, an error code, a kind. Undefined for one that has no text. */
export const textOf = (group: TextGroup, value: unknown, options?: TextOptions) =>
  findText(`${group}.${String(value)}`, options)

/** What a kind of record is called, by its entity key; with a count other than 1 in the plural. */
export const entityName = (entity: string, count = 1) => textOf('COMMON', entity.toUpperCase(), { count }) ?? entity

export const useLanguage = () => useSyncExternalStore(subscribe, language)

/** The same function for every render; using it in a component follows the language. */
export function useT() {
  useLanguage()
  return t
}
