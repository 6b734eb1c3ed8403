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

/** Caches the last result for each object. */
export function rememberEach<Item extends object, A extends unknown[], R>(compute: (item: Item, ...args: A) => R) {
  const known = new WeakMap<Item, (...args: A) => R>()
  return (item: Item, ...args: A) => {
    const resultOf = known.get(item) ?? remember((...others: A) => compute(item, ...others))
    known.set(item, resultOf)
    return resultOf(...args)
  }
}
