import { isOwnServer } from '../../core/http.ts'
import { parseHtml } from '../../lib/parseHtml.ts'

// Pictures from the web tell their server who reads a text, and when. A shown or edited text keeps their addresses in
// other attributes until the user wants to see them. The stored text always has the original addresses.

/** The attributes from which browsers load something. */
const LOADING = ['src', 'srcset', 'background', 'poster'] as const
/** The prefix of the attributes that keep the addresses. */
const ASIDE = 'data-web-'
/** The prefix for the addresses of embedded pictures ("cid:…"), which only mail programs can load. */
const EMBEDDED = 'data-embedded-'
const HIDDEN = [...LOADING, 'style'].map((name) => `[${ASIDE}${name}]`).join()

export const hasHiddenPictures = (root: ParentNode) => !!root.querySelector(HIDDEN)

/** Hides the pictures from the web in a parsed text that is not on the page yet, except for the user's own. */
export function hideWebPictures(root: ParentNode, baseUrl: string, own?: ReadonlySet<string>) {
  const isFromWeb = (address: string) => !/^\s*(data|blob):/i.test(address) && !isOwnServer(address, baseUrl)
  for (const name of LOADING)
    for (const element of root.querySelectorAll(`[${name}]`)) {
      const address = element.getAttribute(name)!
      if (name !== 'srcset' && !isFromWeb(address)) continue
      element.setAttribute(/^\s*cid:/i.test(address) ? EMBEDDED + name : ASIDE + name, address)
      element.removeAttribute(name)
    }
  for (const element of root.querySelectorAll<HTMLElement>('[style]')) {
    const written = element.getAttribute('style')!
    if (!loads(written)) continue
    const { style } = element
    const loading = [...style].filter((property) => loads(style.getPropertyValue(property)))
    const rules = loading.map((property) => {
      const isImportant = style.getPropertyPriority(property) && ' !important'
      return `${property}: ${style.getPropertyValue(property)}${isImportant}`
    })
    for (const property of loading) style.removeProperty(property)
    // With a variable in its value, a rule has no separate properties. The whole style is then set aside.
    const isRest = loads(element.getAttribute('style') ?? '')
    if (isRest) element.removeAttribute('style')
    element.setAttribute(`${ASIDE}style`, isRest ? written : rules.join('; '))
  }
  if (own?.size) showWebPictures(root, (address) => own.has(address))
}

/** Shows the hidden pictures, or only those with certain addresses. */
export function showWebPictures(root: ParentNode, isWanted: (address: string) => boolean = () => true) {
  for (const name of [...LOADING, 'style'])
    for (const element of root.querySelectorAll(`[${ASIDE}${name}]`)) {
      const address = element.getAttribute(ASIDE + name)!
      if (!isWanted(address)) continue
      const now = element.getAttribute(name)
      // The user may have replaced the picture or changed the style.
      if (name === 'style') element.setAttribute(name, now ? `${now.replace(/;?\s*$/, ';')} ${address}` : address)
      else if (now === null) element.setAttribute(name, address)
      element.removeAttribute(ASIDE + name)
    }
}

/** Returns a style sheet as the browser reads it, and whether pictures from the web were removed. */
export function readSheet(css: string, withPictures: boolean) {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  let hides = false
  // Rules can contain other rules, in a hostile mail deeper than functions can call each other.
  const groups: Pick<CSSGroupingRule, 'cssRules' | 'deleteRule'>[] = [sheet]
  for (const group of groups)
    for (let index = group.cssRules.length - 1; index >= 0; index--) {
      const rule = group.cssRules[index]!
      // Fonts from the web never load, and they are no pictures. Variables can load one with their initial value.
      if (rule instanceof CSSFontFaceRule || 'initialValue' in rule) group.deleteRule(index)
      else {
        if (!withPictures && 'style' in rule && withoutPictures(rule.style as CSSStyleDeclaration)) hides = true
        if ('cssRules' in rule) groups.push(rule as CSSGroupingRule)
      }
    }
  const styles = [...sheet.cssRules].map(({ cssText }) => cssText).join('\n')
  // The browser has resolved the escapes. A text such as "</style>" must not end the element.
  return { styles: styles.replaceAll('</', String.raw`<\/`), hides }
}

/** Removes the properties that load pictures, and returns whether there were any. */
function withoutPictures(style: CSSStyleDeclaration) {
  if (!loads(style.cssText)) return false
  for (const property of [...style]) if (loads(style.getPropertyValue(property))) style.removeProperty(property)
  // With a variable in its value, a rule has no separate properties.
  if (loads(style.cssText)) style.cssText = ''
  return true
}

/** The text with its original addresses, for storing. */
export function withWebPictures(html: string) {
  if (!html.includes(ASIDE) && !html.includes(EMBEDDED)) return html
  const { body } = parseHtml(html)
  showWebPictures(body)
  for (const name of LOADING)
    for (const element of body.querySelectorAll(`[${EMBEDDED}${name}]`)) {
      if (!element.hasAttribute(name)) element.setAttribute(name, element.getAttribute(EMBEDDED + name)!)
      element.removeAttribute(EMBEDDED + name)
    }
  return body.innerHTML
}

/** The addresses of the pictures from the web in a text. */
export function webPicturesIn(html: string, baseUrl: string): ReadonlySet<string> {
  const { body } = parseHtml(html)
  hideWebPictures(body, baseUrl)
  return new Set(
    [...body.querySelectorAll(HIDDEN)].flatMap((element) =>
      element.getAttributeNames().flatMap((name) => (name.startsWith(ASIDE) ? element.getAttribute(name)! : [])),
    ),
  )
}

/** Whether a style loads something. Escapes in it can hide this. A set of images can mix embedded ones with others. */
const loads = (style: string) =>
  /image(-set)?\(|(url|src)\((?!\s*["']?(data:|#))/i.test(
    style.replace(/\\(?:([\da-f]{1,6})\s?|(.))/gi, (_, code: string | undefined, character: string) =>
      code ? String.fromCodePoint(Math.min(Number.parseInt(code, 16), 0x10ffff)) : character,
    ),
  )
