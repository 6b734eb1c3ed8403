import { relative, resolve } from 'node:path'

const source = resolve(import.meta.dirname, '..', 'src')
const roomOf = (file) => relative(source, file).split(/[\\/]/)[0]

/**
 * Holds the table of rooms in ARCHITECTURE.md. The rule's option names the folders of src/ from the ground up:
 * each knows those before it, and those that stand together in a list do not know one another.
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
      const message = `"${room}" does not know "${other}": what a room needs from a later one is handed in (ARCHITECTURE.md).`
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
