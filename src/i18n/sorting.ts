import { language } from './texts.ts'

/** Returns a copy sorted by name in the user's language, with 2 before 10 and missing names first. */
export function sortedByName<Item>(items: readonly Item[], nameOf: (item: Item) => string | null | undefined): Item[] {
  const { compare } = new Intl.Collator(language(), { numeric: true })
  return items.toSorted((one, other) => compare(nameOf(one) ?? '', nameOf(other) ?? ''))
}
