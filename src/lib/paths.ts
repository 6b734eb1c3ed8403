/** The value at a path such as "items[0].name"; undefined where a step is missing. */
export function getValueByPath(record: unknown, path: string): unknown {
  if (!path.includes('.') && !path.includes('[')) return (record as Record<string, unknown> | null | undefined)?.[path]
  const keys = path.replace(/\[(\w+)\]/g, '.$1').replace(/^\./, '').split('.')
  let value = record
  for (const key of keys) {
    if (value === null || typeof value !== 'object') return undefined
    value = (value as Record<string, unknown>)[key]
  }
  return value
}
