export const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)

/** The smallest page that holds all rows of a range. */
export function pageForRange({ startIndex, stopIndex }: { startIndex: number; stopIndex: number }) {
  let size = stopIndex - startIndex + 1
  while (Math.floor(startIndex / size) !== Math.floor(stopIndex / size)) size++
  return { page: Math.floor(startIndex / size), size }
}
