import type { CSSOptions } from 'vite'

/** What hover reveals must also appear after a tap. */
const REVEALING = /^(display|opacity|visibility)$/

/** Whether the selector applies to hovered elements, not only in `:is()` or `:not()`. */
function isOfHovered(selector: string): boolean {
  const outer = selector.replace(/\([^()]*\)/g, '')
  return outer === selector ? selector.includes(':hover') : isOfHovered(outer)
}

/** Applies the colours of `:hover` only with a mouse: touch screens keep them after a tap, until the next one. */
export const hoverByMouse: CSSOptions['postcss'] = {
  plugins: [
    {
      postcssPlugin: 'hover-by-mouse',
      Rule(rule, { AtRule }) {
        const { parent, selectors } = rule
        // PostCSS also visits the rules that this plugin adds.
        const isDone = parent?.type === 'atrule' && 'params' in parent && parent.params === '(hover: hover)'
        if (isDone || rule.some((node) => node.type === 'decl' && REVEALING.test(node.prop))) return
        const hovered = selectors.filter(isOfHovered)
        if (!hovered.length) return
        const byMouse = rule.clone({ selectors: hovered })
        rule.after(new AtRule({ name: 'media', params: '(hover: hover)', nodes: [byMouse] }))
        if (hovered.length === selectors.length) rule.remove()
        else rule.selectors = selectors.filter((selector) => !hovered.includes(selector))
      },
    },
  ],
}
