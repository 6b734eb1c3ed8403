export interface SearchMatch {
  match: boolean
  /** Joined, they are the whole text. */
  fragments: { match: boolean; text: string; position: [start: number, end: number] }[]
}

/** Splits a text into the parts that match a query and the parts between them. Ignores case. */
export function getSearchMatch(text: string | null | undefined, query: string | null | undefined): SearchMatch {
  const fragments: SearchMatch['fragments'] = []
  const add = (start: number, end: number, match: boolean) => {
    if (text && end > start) fragments.push({ match, text: text.slice(start, end), position: [start, end] })
  }
  let end = 0
  if (text && query) {
    // Does not compare lowercase copies: some letters change their length with their case, which would shift the
    // positions.
    const wanted = new RegExp(query.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'giu')
    for (const { index, 0: found } of text.matchAll(wanted)) {
      add(end, index, false)
      end = index + found.length
      add(index, end, true)
    }
  }
  add(end, text?.length ?? 0, false)
  return { match: end > 0, fragments }
}
