import { language } from './texts.ts'

/** A copy in the order of the reader's alphabet, 2 before 10; what has no name comes first. */
export function sortedByName<Item>(items: readonly Item[], nameOf: (item: Item) => string | null | undefined): Item[] {
  const { compare } = new Intl.Collator(language(), { numeric: true })
  return items.toSorted((one, other) => compare(nameOf(one) ?? '', nameOf(other) ?? ''))
}
