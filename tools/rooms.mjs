import { relative, resolve } from 'node:path'

const source = resolve(import.meta.dirname, '..', 'src')
const roomOf = (file) => relative(source, file).split(/[\\/]/)[0]

/**
 * A lint rule for the order of folders in ARCHITECTURE.md. Its option lists the folders of src/. Each can import from
 * those before it. Folders in a nested list cannot import from each other.
 */
const order = {
  meta: { schema: [{ type: 'array' }] },
  create(context) {
    const room = roomOf(context.filename)
    const floors = context.options[0].map((floor) => [floor].flat())
    const floorOf = (name) => floors.findIndex((names) => names.includes(name))
    const check = ({ source: imported }) => {
      if (typeof imported?.value !== 'string' || !imported.value.startsWith('.')) return
      const other = roomOf(resolve(context.filename, '..', imported.value))
      if (other === room || floorOf(other) < floorOf(room)) return
      const message = `"${room}" cannot import from "${other}". Pass what it needs by a prop, provider or table (ARCHITECTURE.md).`
      context.report({ node: imported, message })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}

export default { meta: { name: 'rooms' }, rules: { order } }
