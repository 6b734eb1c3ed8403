import { useCallback } from 'react'
import { formatDateTime } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { asMarkup, textToHtml } from '../../lib/text.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { asSignature, disableTextmarks, replaceSignature, toApi, toEditor } from '../../ui/richText/emailHtml.ts'
import { safeHtml } from '../../ui/richText/safeHtml.ts'
import { type TemplateVariables, useProcessMailTemplate } from './processTemplate.ts'

/** What is written with. */
export interface TextSource {
  id: number | string
  name?: string
  subject?: string | null
  body?: string | null
}

/** How the settings remember it. */
export const toTemplateRef = ({ id, name, __typename }: FormValues) => ({ id, name, __typename })

/** Puts the values of records in the place of the text marks of a template, a signature or a written text. */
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

/** The line above the mail that is answered. */
const QUOTE = 'quoted-mail'

/** What stands below that line, with what was written into it. */
export function quotedIn(html: string | null | undefined) {
  const { body } = new DOMParser().parseFromString(html ?? '', 'text/html')
  const line = body.querySelector(`:scope > .${QUOTE}`)
  if (!line) return ''
  while (body.firstChild !== line) body.firstChild?.remove()
  return body.innerHTML
}

/** The text of a new mail: an empty line to begin with where there is no template, then the signature. */
export const textWith = (template: string, signature: string) =>
  (template || '<div><br></div>') + (signature && asSignature(signature))

/** The one that a text has. */
export const signatureIn = (html: string | null | undefined) =>
  new DOMParser().parseFromString(html ?? '', 'text/html').querySelector('.signature')?.innerHTML ?? ''

/** Below what is written; what is quoted stays below the signature. */
export function signedWith(html: string, signature: string) {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  if (signature && !body.querySelector('.signature'))
    body.querySelector(`:scope > .${QUOTE}`)?.insertAdjacentHTML('beforebegin', asSignature(signature))
  return replaceSignature(body.innerHTML, signature)
}

/** A subject is a plain text, though it comes from a template with marks in it. */
export const toPlainText = (html: string) => new DOMParser().parseFromString(html, 'text/html').body.textContent.trim()

/** The mail that is answered or forwarded, below the new text. */
export function quoteOf({ from, to, date, subject, ...mail }: FormValues) {
  const lines = {
    'COMMON.FROM': from || t('COMMON.UNKNOWN'),
    'MASK.SENT': formatDateTime(date, 'DATE_TIME_SIMPLE'),
    'MASK.TO': to,
    'COMMON.SUBJECT': subject,
  } as const
  const head = Object.entries(lines).map(
    ([label, value]) => `<b>${t(label as keyof typeof lines)}:</b> ${textToHtml(value)}`,
  )
  return `<hr class="${QUOTE}"><p>${head.join('<br>')}</p><div>${foreignText(mail)}</div>`
}

/** What somebody else has written, or what was sent before: nothing in it runs or is filled in by the server. */
export const foreignText = ({ bodyHtml, body }: FormValues) => disableTextmarks(safeHtml(asMarkup(bodyHtml || body)))
