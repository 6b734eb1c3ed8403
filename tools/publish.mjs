// Prepares a build for a web server: completes the licenses, moves the source maps from `dist` to `dist-maps`, and
// compresses the files.
import { appendFile, mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join, relative } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

const root = join(import.meta.dirname, '..')
const published = join(root, process.argv[2])
const maps = `${published}-maps`

/** Installers edit the page, or a text in the main script. A compressed copy would keep the old configuration. */
const isEdited = (name, bytes) => name === 'index.html' || bytes.includes('__INJECTED__')
const isText = (name) => /\.(html|js|css|svg|json|ftl|wasm|ttf|md)$/.test(name)

// The build tool only lists the licenses of packages.
const fontLicense = await readFile(join(root, 'src/ui/look/fonts/LICENSE'), 'utf8')
await appendFile(join(published, 'licenses.md'), `\n## Roboto (OFL-1.1)\n\n${fontLicense}`)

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
