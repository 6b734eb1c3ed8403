import type { AnyRecord } from '../../data/request.ts'
import { parseHtml } from '../../lib/parseHtml.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import { safeBody } from '../../ui/richText/safeHtml.ts'

/** Prepares a text for sending: removes comments, scripts and the user's token from addresses. */
export function outgoingText(html: string) {
  const body = safeBody(html)
  // Only in addresses of the server's API. In other addresses, "auth" has another meaning.
  for (const attribute of ['src', 'href'])
    for (const element of body.querySelectorAll(`[${attribute}*="/api/"][${attribute}*="auth="]`))
      element.setAttribute(attribute, element.getAttribute(attribute)!.replace(/([?&])auth=[^&#]*&?/, '$1'))
  return applyInlineStyles(body.innerHTML)
}

/** Hidden elements that stay in a quoted mail. The server uses them to file the reply. */
export function filingMarks(ticket: AnyRecord, customerNumber: string | number) {
  const mark = (kind: string, id: unknown) =>
    `\n<div style="display:none;" id="tnw-${kind}${customerNumber}|${id}">&nbsp;</div>`
  return mark('ticket', ticket.id) + (ticket.project?.id ? mark('project', ticket.project.id) : '')
}

/** The id of the ticket that a mail belongs to. A draft only contains it in its markers. */
export const ticketIn = (marks: string | null | undefined, customerNumber: string | number) =>
  marks?.split(`id="tnw-ticket${customerNumber}|`)[1]?.split('"')[0]

/** Adds the markers unless the text already contains them. */
export const withFilingMarks = (html: string, marks = '') => (html.includes(marks.trim()) ? html : html + marks)

/** The labels of the text marks that were not replaced. */
export const unfilledMarks = (html: string) => [
  ...new Set([...parseHtml(html).querySelectorAll('.textmarke[data-item]')].map(({ textContent }) => textContent)),
]
