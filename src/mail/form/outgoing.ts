import { isOwnServer } from '../../core/http.ts'
import type { AnyRecord } from '../../data/request.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import { safeHtml } from '../../ui/richText/safeHtml.ts'

/**
 * Pictures from the web tell their owner who looks at them, and when. While a mail is answered or written on, they keep
 * their address and are not loaded; whoever gets the mail sees them.
 */
export function withoutWebPictures(html: string | null | undefined, baseUrl: string) {
  const { body } = new DOMParser().parseFromString(html ?? '', 'text/html')
  const pictures = [...body.querySelectorAll<HTMLImageElement>('img[src]')]
  const fromWeb = pictures.filter(({ src }) => /^https?:/.test(src) && !isOwnServer(src, baseUrl))
  if (!fromWeb.length) return html
  for (const picture of fromWeb) {
    picture.setAttribute(WEB_PICTURE, picture.src)
    picture.removeAttribute('src')
  }
  return body.innerHTML
}
const WEB_PICTURE = 'data-web-src'

/** A text as it may leave: no comments of editors, nothing that runs, no address that lets others in as this user. */
export function outgoingText(html: string) {
  const body = new DOMParser().parseFromString(safeHtml(html), 'text/html').body
  for (const picture of body.querySelectorAll(`[${WEB_PICTURE}]`)) {
    if (!picture.hasAttribute('src')) picture.setAttribute('src', picture.getAttribute(WEB_PICTURE)!)
    picture.removeAttribute(WEB_PICTURE)
  }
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
