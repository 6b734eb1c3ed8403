import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Plugin } from 'vite'

const source = (file: string) => resolve(import.meta.dirname, '..', 'src', file)

/**
 * What a browser fetches before anything can be seen is cut once and for all, so that another screen changes nothing in it:
 * `index` is enough to sign in, `frame` to see the page with which everybody begins. Whatever these modules
 * import at once comes with them; `form` is the ground of all forms. Everything else the bundler cuts as it likes.
 */
const cuts = {
  index: ['app/main.tsx'],
  frame: ['app/AuthenticatedShell.tsx', 'home/HomePage.tsx', 'calendar/page/CalendarWidget.tsx'],
  form: ['masks/EntityForm.tsx'],
}

export const chunkGroups = Object.entries(cuts).map(([name, files], index, { length }) => ({
  name,
  test: (id: string) => files.some((file) => id === source(file)),
  priority: length - index,
}))

/**
 * Has the browser read every function of the forms while their scripts arrive, in idle moments and beside the page.
 * Otherwise it reads each when it is first called. The first load would wait for that: it comes without.
 */
export const readAtOnce: Plugin = {
  name: 'read-at-once',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk' || !(chunk.name === 'form' || chunk.name.endsWith('Mask'))) continue
        chunk.code = `//# allFunctionsCalledOnLoad\n${chunk.code}`
        const map = bundle[chunk.sourcemapFileName ?? '']
        // A line more, in which nothing stands.
        if (map?.type === 'asset') map.source = String(map.source).replace('"mappings":"', '"mappings":";')
      }
    },
  },
}

/** Leaves to the first load only the texts that its modules name; every later screen waits for the others. */
export function textsOfFirstLoad(): Plugin {
  const codes = new Map<string, string>()
  const laterScreens = new Set<string>()
  let named = new Set<string>()
  let groups = new Set<string>()

  return {
    name: 'texts-of-first-load',
    apply: 'build',
    buildStart() {
      const first = [...cuts.index, ...cuts.frame].map(source)
      for (const file of first) readWithImports(file, codes)
      const all = new Map(codes)
      // A map goes on with what is added while it is read.
      for (const [file, code] of all)
        for (const target of imports(file, code, /\bimport\('(\.[^']+\.tsx)'\)/g)) {
          readWithImports(target, all)
          if (!codes.has(target)) laterScreens.add(target)
        }
      const text = [...codes.values()].join('\n')
      named = new Set(text.match(/[\w.]+/g))
      // 'ERROR' as the group of a code that the server sends, or `ERROR.${code}`
      groups = new Set(Array.from(text.matchAll(/'([\w.]+)'|`([\w.]+)\.\$\{/g), ([, group, start]) => group ?? start!))
    },
    load(id) {
      const [file = '', part] = id.split('?')
      if (!/\/i18n\/(de|en)\.json$/.test(file)) return
      const texts = Object.entries(JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>)
      const chosen = JSON.stringify(Object.fromEntries(texts.filter(([key]) => isFirst(key) === (part !== 'others'))))
      return part ? { code: `export default ${chosen}`, moduleType: 'js' } : chosen
    },
    transform: (code, id) =>
      laterScreens.has(id) ? { code: `import '${source('i18n/otherTexts.ts')}';${code}`, map: null } : undefined,
  }

  function isFirst(key: string) {
    const plain = key.replace(/_[a-z_]+$/, '')
    const beginnings = Array.from(key.matchAll(/\./g), ({ index }) => key.slice(0, index))
    return named.has(key) || named.has(plain) || beginnings.some((group) => groups.has(group))
  }
}

const imports = (file: string, code: string, pattern: RegExp) =>
  Array.from(code.matchAll(pattern), ([, path]) => resolve(file, '..', path!))

function readWithImports(file: string, codes: Map<string, string>) {
  if (codes.has(file) || !/\.tsx?$/.test(file)) return
  const code = readFileSync(file, 'utf8')
  codes.set(file, code)
  for (const imported of imports(file, code, /^(?:import|export)\s(?!type\b)[^'"]*'(\.[^']+)'/gm))
    readWithImports(imported, codes)
}
