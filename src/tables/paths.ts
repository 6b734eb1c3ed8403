/** The value at a dotted path; undefined where a step is missing. */
export const valueAt = (record: unknown, path: string): unknown =>
  path.split('.').reduce((value, name) => (value as Record<string, unknown> | null | undefined)?.[name], record)

/** Writes a value at a dotted path, into the record itself. */
export function setAt(record: Record<string, unknown>, path: string, value: unknown) {
  const names = path.split('.')
  const last = names.pop()!
  let level = record
  for (const name of names) {
    level[name] ??= {}
    level = level[name] as Record<string, unknown>
  }
  level[last] = value
}
