/** Builds a record that has the same value under each name. */
export const each = <Name extends string, const Value>(names: readonly Name[], value: Value) =>
  Object.fromEntries(names.map((name) => [name, value])) as Record<Name, Value>
