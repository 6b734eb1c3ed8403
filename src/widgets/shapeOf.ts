import type { AnyShape } from '../data/request.ts'

/** Converts paths such as "project.name" to a selection. */
export function shapeOf(paths: readonly string[]) {
  const shape: Record<string, AnyShape | null> = { id: null }
  for (const path of paths) {
    const [name = '', ...rest] = path.split('.')
    const within = paths.filter((other) => other.startsWith(`${name}.`)).map((other) => other.slice(name.length + 1))
    shape[name] = rest.length ? shapeOf(within) : null
  }
  return shape
}
