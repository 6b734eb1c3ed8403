// Prepares a build for a web server: completes the licenses, moves the source maps from `dist` to `dist-maps`, and
// compresses the files.
import { readFileSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join, relative } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

const root = join(import.meta.dirname, '..')
const published = join(root, process.argv[2])
const maps = `${published}-maps`

/** Installers edit the page, or a text in the main script. A compressed copy would keep the old configuration. */
const isEdited = (name, bytes) => name === 'index.html' || bytes.includes('__INJECTED__')
const isText = (name) => /\.(html|js|css|svg|json|ftl|wasm|ttf|md)$/.test(name)

// The build tool lists only packages, not the font, and only the license texts that the packages contain.
const licenses = join(published, 'licenses.md')
const listed = await readFile(licenses, 'utf8')
const [mitTerms] = listed.match(/Permission is hereby granted.+?DEALINGS IN THE\s+SOFTWARE\./s)
const packages = listed.split(/^(?=## )/m).map((entry) => {
  const name = /^## (\S+) \S+ \S+ \(MIT\)\s*$/.exec(entry)?.[1]
  return name ? `${entry.trimEnd()}\n\nCopyright (c) ${authorOf(name)}\n\n${mitTerms}\n\n` : entry
})
const fontLicense = await readFile(join(root, 'src/ui/look/fonts/LICENSE'), 'utf8')
await writeFile(licenses, `${packages.join('')}\n## Roboto (OFL-1.1)\n\n${fontLicense}`)

function authorOf(name) {
  const { author } = JSON.parse(readFileSync(join(root, 'node_modules', name, 'package.json'), 'utf8'))
  return (author?.name ?? author)?.replace(/ *<.*/, '') ?? `the authors of ${name}`
}

await rm(maps, { recursive: true, force: true })
const files = (await readdir(published, { recursive: true, withFileTypes: true })).filter((entry) => entry.isFile())
await Promise.all(
  files.map(async ({ parentPath, name }) => {
    const file = join(parentPath, name)
    if (name.endsWith('.map')) {
      const target = join(maps, relative(published, file))
      await mkdir(dirname(target), { recursive: true })
      await rename(file, target)
    } else if (isText(name)) {
      const bytes = await readFile(file)
      if (!isEdited(name, bytes)) await writeFile(`${file}.gz`, await promisify(gzip)(bytes, { level: 9 }))
    }
  }),
)
