/** Returns the key under which the editor of a preview's records is kept. */
export const placeOf = (entity: string, ids: readonly unknown[]) => `${entity} ${ids.join()}`
