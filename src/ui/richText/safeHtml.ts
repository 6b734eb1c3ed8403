import DOMPurify, { type Config } from 'dompurify'
import { parseHtml } from '../../lib/parseHtml.ts'

/**
 * Makes foreign HTML safe for the page: removes scripts, forms and frames, and keeps the rest unchanged. All foreign
 * texts must pass through it before they are shown or edited.
 */
export const safeHtml = (html: string) => purifier.sanitize(withInlineStyles(html), rules)

/** Returns the safe HTML as an element that is not on the page, so that it loads nothing. */
export const safeBody = (html: string) =>
  purifier.sanitize(withInlineStyles(html), { ...rules, RETURN_DOM: true }) as HTMLElement

/** Makes the HTML of a separate document safe. It can keep its style sheets. */
export const safePage = (html: string): HTMLElement =>
  purifier.sanitize(withoutImports(html), {
    ...rules,
    FORBID_TAGS: ['form', 'link'],
    WHOLE_DOCUMENT: true,
    RETURN_DOM: true,
  }) as HTMLElement

/** Imported style sheets never load, and browsers log an error for each. */
const withoutImports = (html: string) =>
  html.replace(/<style[\s\S]*?(<\/style|$)/gi, (sheet) => sheet.replace(/@import\b[^;<]*;?/gi, ''))

const purifier = DOMPurify(window)

const rules: Config = {
  USE_PROFILES: { html: true },
  // A form would send typed data to its author, and a style sheet would change the surrounding page.
  FORBID_TAGS: ['form', 'style'],
  ADD_ATTR: ['contenteditable', 'fr-original-class', 'hspace', 'target', 'vspace'],
  // Keeps elements before the first visible one.
  FORCE_BODY: true,
}

/** Word processors and mail programs use style sheets for their formats. This copies the rules into the elements. */
function withInlineStyles(html: string) {
  if (!/<style/i.test(html)) return html
  const { body, head } = parseHtml(withoutImports(html))
  const rules = [...head.querySelectorAll('style'), ...body.querySelectorAll('style')].flatMap((element) => {
    element.remove()
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(element.textContent)
    return [...sheet.cssRules].filter((rule) => rule instanceof CSSStyleRule)
  })
  // The last rule wins, and the element's own style wins over all rules.
  for (const { selectorText, style } of rules.reverse())
    for (const element of body.querySelectorAll<HTMLElement>(selectorText))
      for (const property of style)
        if (!element.style.getPropertyValue(property))
          element.style.setProperty(property, style.getPropertyValue(property))
  return body.innerHTML
}
