import { isOwnServer } from '../../core/http.ts'
import type { AnyRecord } from '../../data/request.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import { safeHtml } from '../../ui/richText/safeHtml.ts'

/**
 * Prevents pictures from the web from loading while the user replies to a mail: they would tell the sender when it was
 * read. Their addresses are kept in other attributes, and the recipient sees the pictures.
 */
export function withoutWebPictures(html: string | null | undefined, baseUrl: string) {
  const { body } = new DOMParser().parseFromString(html ?? '', 'text/html')
  const isFromWeb = (address: string) => !/^\s*(data|blob|cid):/i.test(address) && !isOwnServer(address, baseUrl)
  let hasFound = false
  for (const name of PICTURES)
    for (const element of body.querySelectorAll(`[${name}]`)) {
      const address = element.getAttribute(name)!
      if (name !== 'srcset' && !isFromWeb(address)) continue
      element.setAttribute(ASIDE + name, address)
      element.removeAttribute(name)
      hasFound = true
    }
  for (const element of body.querySelectorAll<HTMLElement>('[style]')) {
    if (!/url|image-set|\\/i.test(element.getAttribute('style')!)) continue
    const { style } = element
    const loading = [...style].filter((property) => LOADS.test(style.getPropertyValue(property)))
    if (!loading.length) continue
    const rules = loading.map((property) => `${property}: ${style.getPropertyValue(property)}`)
    element.setAttribute(`${ASIDE}style`, rules.join('; '))
    for (const property of loading) style.removeProperty(property)
    hasFound = true
  }
  return hasFound ? body.innerHTML : html
}
const LOADS = /(url|image-set)\(\s*["']?(?!data:)/i
const PICTURES = ['src', 'srcset', 'background', 'poster'] as const
/** The prefix of the attributes that keep the addresses. */
const ASIDE = 'data-web-'

function showWebPictures(body: HTMLElement) {
  for (const name of PICTURES)
    for (const element of body.querySelectorAll(`[${ASIDE}${name}]`)) {
      if (!element.hasAttribute(name)) element.setAttribute(name, element.getAttribute(`${ASIDE}${name}`)!)
      element.removeAttribute(`${ASIDE}${name}`)
    }
  for (const element of body.querySelectorAll<HTMLElement>(`[${ASIDE}style]`)) {
    element.style.cssText += `; ${element.getAttribute(`${ASIDE}style`)}`
    element.removeAttribute(`${ASIDE}style`)
  }
}

/** Prepares a text for sending: removes comments, scripts and the user's token from addresses. */
export function outgoingText(html: string) {
  const body = new DOMParser().parseFromString(safeHtml(html), 'text/html').body
  showWebPictures(body)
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

/** Adds the markers unless the text already contains them. */
export const withFilingMarks = (html: string, marks = '') => (html.includes(marks.trim()) ? html : html + marks)

/** The labels of the text marks that were not replaced. */
export const unfilledMarks = (html: string) => [
  ...new Set(
    [...new DOMParser().parseFromString(html, 'text/html').querySelectorAll('.textmarke[data-item]')].map(
      ({ textContent }) => textContent,
    ),
  ),
]
