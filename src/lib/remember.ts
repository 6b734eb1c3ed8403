/** Caches the last result and reuses it while all arguments are identical. */
export function remember<A extends unknown[], R>(compute: (...args: A) => R) {
  let last: A | undefined
  let result: R
  return (...args: A) => {
    if (!last || args.some((arg, index) => arg !== last![index])) {
      result = compute(...args)
      last = args
    }
    return result
  }
}
