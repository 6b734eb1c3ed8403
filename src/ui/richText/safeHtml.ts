import DOMPurify, { type Config } from 'dompurify'

/**
 * HTML that somebody else wrote, as the page may hold it: nothing in it runs, sends or frames anything. The rest stays
 * letter by letter. Every foreign text comes through here before it is shown or edited.
 */
export const safeHtml = (html: string) =>
  purifier.sanitize(/<style/i.test(html) ? inlineStyles(withoutImports(html)) : html, rules)

/** The same as a page of its own, where a text keeps its style sheets. */
export const safePage = (html: string): HTMLElement =>
  purifier.sanitize(withoutImports(html), {
    ...rules,
    FORBID_TAGS: ['form', 'link'],
    WHOLE_DOCUMENT: true,
    RETURN_DOM: true,
  }) as HTMLElement

/** Further style sheets are never loaded, and the browser would complain of each. */
const withoutImports = (html: string) =>
  html.replace(/<style[\s\S]*?<\/style/gi, (sheet) => sheet.replace(/@import\b[^;<]*;?/gi, ''))

const purifier = DOMPurify(window)

const rules: Config = {
  USE_PROFILES: { html: true },
  // A form would send to its author what is typed into it, and a style sheet would change the page around the text.
  FORBID_TAGS: ['form', 'style'],
  ADD_ATTR: ['contenteditable', 'fr-original-class', 'hspace', 'target', 'vspace'],
  // What stands before the first visible element belongs to the text, too.
  FORCE_BODY: true,
}

/** Word processors and mail programs write their formats into style sheets: each element gets its own. */
function inlineStyles(html: string) {
  const { body, head } = new DOMParser().parseFromString(html, 'text/html')
  const rules = [...head.querySelectorAll('style'), ...body.querySelectorAll('style')].flatMap((element) => {
    element.remove()
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(element.textContent)
    return [...sheet.cssRules].filter((rule) => rule instanceof CSSStyleRule)
  })
  // The last rule first, and what an element says itself before all.
  for (const { selectorText, style } of rules.reverse())
    for (const element of body.querySelectorAll<HTMLElement>(selectorText))
      for (const property of style)
        if (!element.style.getPropertyValue(property))
          element.style.setProperty(property, style.getPropertyValue(property))
  return body.innerHTML
}
