import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { normalizePath, type Plugin } from 'vite'

/** The bundler names modules with "/", also on Windows. */
const absolute = (...parts: string[]) => normalizePath(resolve(...parts))
const source = (file: string) => absolute(import.meta.dirname, '..', 'src', file)

/**
 * Defines the scripts of the first load, so that a new screen does not change them. `index` is needed to sign in,
 * `frame` for the home page. Each includes all static imports of its modules. The next ones are what people open first:
 * on a slow line, they do not wait for `form`, the common code of all forms. `calendar` contains a third of that code, so
 * forms load both. The bundler splits everything else.
 */
const cuts = {
  index: ['app/main.tsx'],
  frame: ['app/AuthenticatedShell.tsx', 'home/HomePage.tsx', 'calendar/page/CalendarWidget.tsx'],
  files: ['search/FileSearchPage.tsx'],
  more: ['navigation/controlCenter/MorePage.tsx'],
  calendar: ['calendar/page/CalendarPage.tsx'],
  form: ['masks/DefinedMask.tsx'],
}

export const chunkGroups = Object.entries(cuts).map(([name, files], index, { length }) => ({
  name,
  test: (id: string) => files.some((file) => id === source(file)),
  priority: length - index,
}))

/**
 * Makes the browser compile all functions of the forms while their scripts load, which happens when the page is idle.
 * By default it compiles each function at its first call. The first load is excluded, because it would take longer.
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
        // Adds an empty line to the source map for the added comment.
        if (map?.type === 'asset') map.source = String(map.source).replace('"mappings":"', '"mappings":";')
      }
    },
  },
}

/** Includes only those texts in the first load that its modules use. Later screens load the others first. */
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
      // Iterating over a map includes entries that are added meanwhile.
      for (const [file, code] of all)
        for (const target of imports(file, code, /\bimport\('(\.[^']+\.tsx)'\)/g)) {
          readWithImports(target, all)
          if (!codes.has(target)) laterScreens.add(target)
        }
      const text = [...codes.values()].join('\n')
      named = new Set(text.match(/[\w.]+/g))
      // 'ERROR' as the group of a server code, or `ERROR.${code}`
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
  Array.from(code.matchAll(pattern), ([, path]) => absolute(file, '..', path!))

function readWithImports(file: string, codes: Map<string, string>) {
  if (codes.has(file) || !/\.tsx?$/.test(file)) return
  const code = readFileSync(file, 'utf8')
  codes.set(file, code)
  for (const imported of imports(file, code, /^(?:import|export)\s(?!type\b)[^'"]*'(\.[^']+)'/gm))
    readWithImports(imported, codes)
}
