import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { normalizePath, type Plugin } from 'vite'

/** The bundler names modules with "/", also on Windows. */
const absolute = (...parts: string[]) => normalizePath(resolve(...parts))
const source = (file: string) => absolute(import.meta.dirname, '..', 'src', file)

/**
 * Groups of modules that are needed together. Each becomes one script and one style sheet, which also contain what the
 * modules import statically, unless an earlier group has it. `index` is always needed, and contains what `signIn` and
 * `frame` share. `frame` is the home page: a new screen does not change it. `search` is what people open next. `calendar`
 * contains the pickers for dates, which lists and forms need, too. The bundler splits everything else.
 */
const cuts = {
  index: [
    '../index.html',
    'app/main.tsx',
    'core/tokenRefresh.ts',
    'ui/fields/LabeledInput.tsx',
    'ui/fields/LabeledCheckbox.tsx',
  ],
  signIn: ['app/login/LoginPage.tsx', 'app/login/SignInAgain.tsx'],
  frame: ['app/AuthenticatedShell.tsx'],
  search: ['search/FileSearchPage.tsx', 'navigation/controlCenter/MorePage.tsx'],
  calendar: ['calendar/page/CalendarPage.tsx'],
  list: ['lists/EntityListPage.tsx', 'lists/EntityList.tsx', 'tables/defineList.ts', 'lists/ownerCard.ts'],
  form: [
    'masks/DefinedMask.tsx',
    'masks/record/fieldsOf.ts',
    'masks/preview/PreviewForm.tsx',
    'masks/preview/PreviewRichTextInput.tsx',
    'masks/preview/InfoCards.tsx',
  ],
}

export const chunkGroups = Object.entries(cuts).map(([name, files], index, { length }) => ({
  name,
  test: (id: string) => files.some((file) => id === source(file)),
  priority: length - index,
}))

const lists = readFileSync(source('app/lists.ts'), 'utf8').matchAll(/(\w+): .*import\('\.\.\/([^']+)'\)/g)

/**
 * The modules that pages need at once. The keys are patterns for the beginning of "address language", such as
 * "/t-1/home de", which the script in `index.html` compares with them.
 */
const pages: Record<string, string[]> = {
  '': cuts.index,
  '/(login)? ': cuts.signIn,
  '/t-.*/': cuts.frame,
  '/t-.*/calendar': cuts.calendar,
  '/t-.*/details/': cuts.form,
  '/t-.*/entity/': cuts.list,
  '/t-.*/(customers|suppliers|projects)/\\d': ['filePages/FilePage.tsx'],
  '.* de': ['i18n/de.json'],
  '.* en': ['i18n/en.json'],
  '/t-.*/(?!home).* de': ['i18n/de.json?others'],
  '/t-.*/(?!home).* en': ['i18n/en.json?others'],
  ...Object.fromEntries(Array.from(lists, ([, kind, file]) => [`/t-.*/entity/${kind}\\b`, [file!]])),
}

/**
 * Writes the files of each page into `index.html`. A script there begins to load them: the program itself would ask for
 * them one after another.
 */
export const filesOfPages: Plugin = {
  name: 'files-of-pages',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const add = (found: Set<string>, name: string) => {
        const chunk = bundle[name]
        if (chunk?.type !== 'chunk' || found.has(name)) return found
        found.add(name)
        for (const imported of chunk.imports) add(found, imported)
        for (const style of chunk.viteMetadata?.importedCss ?? []) found.add(style)
        return found
      }
      const needs = (files: string[]) => {
        const ids = files.map(source)
        // The build removes the entry, because `index.html` names the scripts that it imports.
        const chunks = Object.values(bundle).filter(
          (one) =>
            one.type === 'chunk' &&
            !one.isEntry &&
            ids.some((id) => id === one.facadeModuleId || one.moduleIds.includes(id)),
        )
        return chunks.reduce((found, { fileName }) => add(found, fileName), new Set<string>())
      }
      // The files of a shorter pattern are not repeated, because it matches the same addresses.
      const all = Object.entries(pages).map(([address, files]) => ({ address, files: needs(files) }))
      const table = all.map(({ address, files }) => {
        const shorter = all.filter((other) => other.address !== address && address.startsWith(other.address))
        return [address, ...Array.from(files).filter((file) => !shorter.some((other) => other.files.has(file)))]
      })
      return html.replace('id="files">[]', `id="files">${JSON.stringify(table)}`)
    },
  },
}

/**
 * Makes the browser compile all functions that forms need while their scripts load. By default it compiles each function
 * at its first call. The first load is excluded, because it would take longer.
 */
export const readAtOnce: Plugin = {
  name: 'read-at-once',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk' || !/^(calendar|list|form|.*Mask)$/.test(chunk.name)) continue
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
      const first = [...cuts.index, ...cuts.signIn, ...cuts.frame].map(source)
      for (const file of first) readWithImports(file, codes)
      const all = new Map(codes)
      // Iterating over a map includes entries that are added meanwhile.
      for (const [file, code] of all)
        for (const target of imports(file, code, /\bimport\('(\.[^']+\.tsx)'\)/g)) {
          readWithImports(target, all)
          if (!codes.has(target)) laterScreens.add(target)
        }
      const text = [...codes.values()].join('\n')
      const words = text.match(/[\w.]+/g) ?? []
      // `entityName` finds the name of a "customer" under COMMON.CUSTOMER. The group COMMON has too many other texts.
      named = new Set([...words, ...words.map((word) => `COMMON.${word.toUpperCase()}`)])
      // The groups of server values: `textOf('ERROR', code)`, `texts: 'TASK_STATUS'` or `DATE.${format}`.
      const groupNames = /(?:textOf\(|texts: |keyPrefix: )'([\w.]+)'|`([\w.]+)\.\$\{/g
      groups = new Set(Array.from(text.matchAll(groupNames), ([, group, start]) => group ?? start!))
      groups.delete('COMMON')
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
