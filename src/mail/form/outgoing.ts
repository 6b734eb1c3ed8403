import type { AnyRecord } from '../../data/request.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import { safeHtml } from '../../ui/richText/safeHtml.ts'

/** A text as it may leave: no comments of editors, nothing that runs, no address that lets others in as this user. */
export function outgoingText(html: string) {
  const body = new DOMParser().parseFromString(safeHtml(html), 'text/html').body
  for (const attribute of ['src', 'href'])
    for (const element of body.querySelectorAll(`[${attribute}*="auth="]`))
      element.setAttribute(attribute, element.getAttribute(attribute)!.replace(/([?&])auth=[^&#]*&?/, '$1'))
  return applyInlineStyles(body.innerHTML)
}

/** Unseen in the mail, and quoted by whoever answers: by them the server files the answer. */
export function filingMarks(ticket: AnyRecord, customerNumber: string | number) {
  const mark = (kind: string, id: unknown) =>
    `\n<div style="display:none;" id="tnw-${kind}${customerNumber}|${id}">&nbsp;</div>`
  return mark('ticket', ticket.id) + (ticket.project?.id ? mark('project', ticket.project.id) : '')
}

/** The labels of text marks that nothing was put in the place of. */
export const unfilledMarks = (html: string) => [
  ...new Set(
    [...new DOMParser().parseFromString(html, 'text/html').querySelectorAll('.textmarke[data-item]')].map(
      ({ textContent }) => textContent,
    ),
  ),
]
