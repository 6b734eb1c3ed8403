import { type ReactNode, useSyncExternalStore } from 'react'

type English = typeof import('./en.json')
type German = typeof import('./de.json')

/** Every text has a key; an unknown one does not compile. */
export type TextKey = keyof English
export type Language = 'de' | 'en'

export interface TextOptions {
  /** Picks the plural form for every number but 1, and fills "{{count}}". */
  count?: number
  /** Picks the variant KEY_context where there is one. */
  context?: string
  /** Stands in for a text that no table holds. */
  defaultValue?: string
  [placeholder: string]: ReactNode
}

const STORAGE_KEY = 'tnw-language'
const load: Record<Language, () => Promise<{ default: Record<string, string> }>> = {
  de: () => import('./de.json') as Promise<{ default: German }>,
  en: () => import('./en.json') as Promise<{ default: English }>,
}

let current: Language = 'de'
const tables: Partial<Record<Language, Record<string, string>>> = {}
const listeners = new Set<() => void>()

export const language = () => current

/** The language of the last visit, else the browser's first that we speak, else German. */
export function preferredLanguage(): Language {
  const wanted = [localStorage.getItem(STORAGE_KEY), ...navigator.languages]
  return wanted.map((tag) => tag?.slice(0, 2)).find((tag): tag is Language => tag === 'de' || tag === 'en') ?? 'de'
}

/** Loads the texts of a language and shows them everywhere. */
export async function setLanguage(next: Language) {
  tables[next] ??= (await load[next]()).default
  current = next
  localStorage.setItem(STORAGE_KEY, next)
  document.documentElement.lang = next
  for (const listener of listeners) listener()
}

const find = (candidates: string[]) => {
  for (const table of [tables[current], tables.de])
    for (const key of candidates) if (table?.[key] !== undefined) return table[key]
  return undefined
}

const candidatesOf = (key: string, { count, context }: TextOptions) => {
  const forms = count === undefined || count === 1 ? [key] : [`${key}_plural`, key]
  if (!context) return forms
  const special = `${key}_${context}`
  return [...(count === undefined || count === 1 ? [special] : [`${special}_plural`, special]), ...forms]
}

const fill = (text: string, values: TextOptions) =>
  text.replace(/\{\{\s*(\w+)\s*\}\}/g, (mark, name: string) => (name in values ? String(values[name] ?? '') : mark))

/** The text of a key in the current language. Components use `useT`, which draws them again when the language changes. */
export function t(key: TextKey, options: TextOptions = {}): string {
  return fill(find(candidatesOf(key, options)) ?? options.defaultValue ?? key, options)
}

/** For keys put together at run time: the text, or undefined when there is none. */
export const findText = (key: string, options: TextOptions = {}) => {
  const text = find(candidatesOf(key, options))
  return text === undefined ? undefined : fill(text, options)
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export const useLanguage = () => useSyncExternalStore(subscribe, language)

/** The same function for every render; using it in a component follows the language. */
export function useT() {
  useLanguage()
  return t
}
