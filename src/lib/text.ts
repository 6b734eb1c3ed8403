import { customAlphabet, nanoid } from 'nanoid'
import { parseHtml } from './parseHtml.ts'
import { splitAtAddresses } from './webAddress.ts'

export const NIL_UUID = '00000000-0000-0000-0000-000000000000'
const UUID = /^[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/i

export const isUuid = (value: unknown) => UUID.test(String(value))

export const shortId = () => nanoid()

const hex = customAlphabet('0123456789abcdef')
/** `crypto.randomUUID` is missing on pages served over plain http. */
export const randomUuid = () => `${hex(8)}-${hex(4)}-4${hex(3)}-8${hex(3)}-${hex(12)}`

export const capitalize = <T extends string | null | undefined>(text: T) =>
  (text ? text[0]?.toUpperCase() + text.slice(1) : text) as T

const UMLAUTS: Record<string, string> = { ä: 'ae', ö: 'oe', ü: 'ue', ß: 'ss', Ä: 'Ae', Ö: 'Oe', Ü: 'Ue' }

export const transliterateUmlauts = (text: string) => text.replace(/[äöüßÄÖÜ]/g, (letter) => UMLAUTS[letter] ?? letter)

export const shorten = (text: string, length: number) => (text.length > length ? `${text.slice(0, length)}...` : text)

export const stripSeparators = (text: string) => text.replace(/[.,\s]/g, '')

/** Joins the parts of a title, such as "Kunde - Musterwerk". Skips missing parts but keeps empty texts. */
export const joinWithDash = (parts: unknown[]) =>
  parts.filter((part) => part !== false && part !== null && part !== undefined).join(' - ')

/** Whether the HTML contains no visible text. Pictures do not count. */
export const isHtmlEmpty = (html: string | null | undefined) => !html || !parseHtml(html).body.textContent?.trim()

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** Converts plain text to HTML and escapes markup in it. */
export const textToHtml = (text: string | null | undefined) =>
  (text ?? '').replace(/[&<>]/g, (character) => escapes[character]!).replace(/\r?\n/g, '<br>')

interface Named {
  name?: string | null
  firstName?: string | null
}

/** Sorts in place. */
export function sortByFullName<T extends Named>(people: T[]) {
  const key = ({ name, firstName }: Named) => `${name ?? ''} ${firstName ?? ''}`.toLowerCase().trim()
  return people.sort((a, b) => key(a).localeCompare(key(b)))
}

/** Splits a list of e-mail addresses at the semicolons, but not inside quoted names. */
export const addressesIn = (list: unknown): string[] =>
  (String(list ?? '').match(/(?:"[^"]*"|[^;"]|")+/g) ?? []).map((address) => address.trim()).filter(Boolean)

/** Returns a text as HTML. Plain text is converted. */
export const asMarkup = (text: string | null | undefined) => (markup.test(text ?? '') ? text! : textToHtml(text))

/** Converts the plain text of a mail to HTML: web addresses become links, and tabs and blanks stay. */
export function plainMailToHtml(text: string | null | undefined) {
  if (!text) return ''
  const linked = splitAtAddresses(text).map(({ part, href }) =>
    href ? `<a href="${textToHtml(href)}">${textToHtml(part)}</a>` : textToHtml(part),
  )
  return `<div style="white-space: pre-wrap">${linked.join('')}</div>`
}

/** Returns the text of a mail as HTML. Plain text is converted with its links and blanks. */
export const mailMarkup = (text: string | null | undefined) => (markup.test(text ?? '') ? text! : plainMailToHtml(text))

/** Only known tags count as markup: an e-mail address in angle brackets does not. */
const markup =
  /<(?:!doctype|\/?(?:html|body|div|p|br|span|font|table|ul|ol|pre|blockquote|h\d|img|a|b|i|u|em|strong))(?=[\s>/])/i
