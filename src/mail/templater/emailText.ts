import { useCallback } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { parseHtml } from '../../lib/parseHtml.ts'
import { mailMarkup, plainMailToHtml, textToHtml } from '../../lib/text.ts'
import type { FormValues } from '../../masks/record/values.ts'
import {
  asSignature,
  BELOW_TEXT,
  disableTextmarks,
  QUOTE,
  replaceSignature,
  toApi,
  toEditor,
} from '../../ui/richText/emailHtml.ts'
import { safeHtml } from '../../ui/richText/safeHtml.ts'
import { type TemplateVariables, useProcessMailTemplate } from './processTemplate.ts'

/** A template or signature. */
export interface TextSource {
  id: number | string
  name?: string
  subject?: string | null
  body?: string | null
}

/** The form in which the settings store it. */
export const toTemplateRef = ({ id, name, __typename }: FormValues) => ({ id, name, __typename })

/** Replaces the text marks of a template, a signature or a text with values of records. */
export function useFillTextmarks() {
  const process = useProcessMailTemplate()
  return useCallback(
    async (html: string | null | undefined, variables: TemplateVariables) => {
      if (!html) return ''
      const { body } = await process({ ...variables, templateContent: toApi(html) })
      return safeHtml(toEditor(body))
    },
    [process],
  )
}

/** Returns the quoted mail with the user's changes. */
export function quotedIn(html: string | null | undefined) {
  const body = parseHtml(html ?? '').body
  const line = body.querySelector(`:scope > .${QUOTE}`)
  if (!line) return ''
  while (body.firstChild !== line) body.firstChild?.remove()
  return body.innerHTML
}

const EMPTY_LINE = '<div><br></div>'

/**
 * The text of a new mail: the template or an empty line, then the signature. An answer always has a line to write in,
 * because its template is often only a greeting.
 */
export const textWith = (template: string, signature: string, isAnswer = false) =>
  template + (template && !isAnswer ? '' : EMPTY_LINE) + (signature && asSignature(signature))

/** The user's own lines: those above the signature and a quoted mail. */
function ownLines(text: Element) {
  const lines = linesIn(text)
  const end = lines.findIndex((line) => line instanceof Element && line.matches(BELOW_TEXT))
  return end < 0 ? lines : lines.slice(0, end)
}

/** Removes the lines of a template that the user has not changed. */
export function withoutTemplate(html: string, template: string) {
  const body = parseHtml(html).body
  const known = new Set(linesIn(parseHtml(template).body).map(contentOf))
  for (const line of ownLines(body)) if (known.has(contentOf(line))) (line as ChildNode).remove()
  return (ownLines(body).length ? '' : EMPTY_LINE) + body.innerHTML
}

/** Whether the user has written something beside a template. A quoted mail does not count. */
export const hasOwnText = (html: string, template: string) =>
  ownLines(parseHtml(withoutTemplate(html, template)).body).some((line) => contentOf(line) !== ' 0')

/**
 * Replaces the lines of a template that only suit another recipient, such as the greeting, in a text that the user has
 * changed elsewhere. Returns the names in lines that they have rewritten.
 */
export function followRecipient(text: HTMLElement, before: string, after: string) {
  const next = linesIn(parseHtml(after).body)
  return linesIn(parseHtml(before).body).flatMap((old, index) => {
    const fresh = next[index]
    if (!fresh || contentOf(fresh) === contentOf(old)) return []
    const own = ownLines(text)
    const same = own.find((line) => contentOf(line) === contentOf(old))
    if (same) {
      ;(same as ChildNode).replaceWith(document.importNode(fresh, true))
      return []
    }
    const names = new Set(namesIn(fresh))
    return namesIn(old).filter((name) => !names.has(name))
  })
}

const namesIn = (line: Node) => line.textContent!.match(/\p{Lu}[\p{L}-]+/gu) ?? []

/** Marks names in the user's own text without changing it. */
export function markNames(text: HTMLElement, names: readonly string[]) {
  const ranges = ownLines(text).flatMap((line) => {
    const words = document.createTreeWalker(line, NodeFilter.SHOW_TEXT)
    const found: Range[] = []
    for (let node = words.currentNode; node; node = words.nextNode()!)
      for (const { 0: word, index } of node instanceof Text ? node.data.matchAll(/[\p{L}-]+/gu) : []) {
        if (!names.includes(word)) continue
        const range = document.createRange()
        range.setStart(node, index)
        range.setEnd(node, index + word.length)
        found.push(range)
      }
    return found
  })
  // Older browsers cannot mark a text without changing it.
  if (typeof Highlight !== 'undefined') CSS.highlights.set('outdated-name', new Highlight(...ranges))
}

export const signatureIn = (html: string | null | undefined) =>
  parseHtml(html ?? '').body.querySelector('.signature')?.innerHTML ?? ''

/**
 * Adds or replaces the signature, above a quoted mail. `inserted` contains the lines that the program can have put into
 * the previous one. The others are the user's: they stay above or below the new signature.
 */
export function signedWith(html: string, signature: string, inserted: string) {
  const body = parseHtml(html).body
  const previous = body.querySelector('.signature')
  if (previous) {
    const known = new Set(linesIn(parseHtml(inserted).body).map(contentOf))
    const isInserted = (line: Node) => known.has(contentOf(line))
    const lines = linesIn(previous)
    const first = lines.findIndex(isInserted)
    const above = first < 0 ? lines : lines.slice(0, first)
    previous.before(...above)
    previous.after(...lines.slice(above.length).filter((line) => !isInserted(line)))
  } else if (signature)
    body.querySelector(`:scope > .${QUOTE}`)?.insertAdjacentHTML('beforebegin', asSignature(signature))
  return replaceSignature(body.innerHTML, signature)
}

const linesIn = (text: Element) =>
  [...text.childNodes].filter((node) => node instanceof Element || node.textContent?.trim())

/** The words and the number of pictures of a line. Its formats do not count: the editor and the server rewrite them. */
const contentOf = (line: Node) => {
  const pictures = line instanceof Element ? line.outerHTML.split('<img').length - 1 : 0
  return `${line.textContent!.replace(/\s+/g, ' ').trim()} ${pictures}`
}

/** Converts a filled subject to plain text: templates store subjects as HTML, too. */
export const toPlainText = (html: string) => parseHtml(html).body.textContent.trim()

/** Quotes the original mail in a reply or a forwarded mail. */
export function quoteOf(mail: FormValues, text = foreignText(mail)) {
  const { from, to, date, subject } = mail
  const lines = {
    'COMMON.FROM': from || t('COMMON.UNKNOWN'),
    'MASK.SENT': formatDateTime(date, 'DATE_TIME_SIMPLE'),
    'MASK.TO': to,
    'COMMON.SUBJECT': subject,
  } as const
  const head = Object.entries(lines).map(
    ([label, value]) => `<b>${t(label as keyof typeof lines)}:</b> ${textToHtml(value)}`,
  )
  return `<hr class="${QUOTE}"><p>${head.join('<br>')}</p><div>${text}</div>`
}

/** Makes the text of another mail safe and disables its text marks. */
const foreignText = (mail: FormValues) => disableTextmarks(safeHtml(textOf(mail)))

/** The text of another mail as it has arrived. */
const textOf = ({ bodyHtml, body }: FormValues) => mailMarkup(bodyHtml) || plainMailToHtml(body)

/**
 * Whether a quoted mail is too long to be edited: the browser would need more than a frame for each key. The form then
 * has it as a separate value, which is cleaned and joined to the text on saving.
 */
const isLong = (html: string) => html.length > 200_000

/** How much of a long mail is shown at first. Drawing all of it would block the page while the user types. */
const BEGINNING = 50_000

/** The beginning of a long mail. A style sheet or comment that is cut off would hide all of its text. */
export const beginningOf = (html: string) =>
  html
    .replace(/<!--.*?(?:-->|$)|<(style|script)\b.*?(?:<\/\1\s*>|$)/gis, '')
    .slice(0, BEGINNING)
    .replace(/<[^<>]*$/, '')

/**
 * The original mail below the text of a new one. A repeated mail is not quoted, and keeps the markers of the ticket that
 * it belongs to.
 */
export function earlierText(
  source: FormValues,
  isRepeated: boolean,
): { earlier?: string; longQuote?: string; filingMarks?: string } {
  const arrived = textOf(source)
  if (isRepeated) {
    const { bodyHtml, longQuote, filingMarks } = splitDraft(arrived)
    // The hidden line marks the text as quoted, so that it also stays out of the editor when the draft opens again.
    if (isLong(bodyHtml))
      return { longQuote: `<hr class="${QUOTE}" style="display: none"><div>${bodyHtml + longQuote}</div>`, filingMarks }
    return { earlier: disableTextmarks(safeHtml(bodyHtml)), longQuote, filingMarks }
  }
  // Cleaning copies style sheets into the elements, which can make a short mail long. A long one is not cleaned here.
  const earlier = isLong(arrived) ? arrived : quoteOf(source)
  return isLong(earlier) ? { longQuote: quoteOf(source, arrived) } : { earlier }
}

/**
 * Separates the text of a draft from what is not edited: a very long quoted mail, and the markers for filing replies at
 * the end. They must survive when the user replaces the text.
 */
export function splitDraft(html: string) {
  const [filingMarks = ''] = FILING_MARKS.exec(html) ?? []
  return { ...splitQuote(html.slice(0, html.length - filingMarks.length)), filingMarks }
}
const FILING_MARKS = /(?:\n?<div [^<>]*\bid="tnw-[^<>]*>(?:&nbsp;|\u00A0)<\/div>)+\s*$/

/** Separates the quoted mail from a text if it is too long to be edited. */
function splitQuote(html: string) {
  const start = isLong(html) ? html.search(new RegExp(`<hr\\b[^>]*\\b${QUOTE}\\b`)) : -1
  return start < 0
    ? { bodyHtml: html, longQuote: '' }
    : { bodyHtml: html.slice(0, start), longQuote: html.slice(start) }
}
