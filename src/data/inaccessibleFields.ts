import type { EntityType } from '../model/index.ts'

/** The fields that the user may not see, by entity. The server does not send any yet. */
const hidden: Partial<Record<EntityType, readonly string[]>> = {}

const isInaccessible = (entity: EntityType, field: string) => hidden[entity]?.includes(field) ?? false
const accessibility = {
  isInaccessible,
  isSomeInaccessible: (entity: EntityType, fields: readonly string[]) =>
    fields.some((field) => isInaccessible(entity, field)),
  isEveryInaccessible: (entity: EntityType, fields: readonly string[]) =>
    fields.every((field) => isInaccessible(entity, field)),
}

/** Tells forms, lists and previews which fields the user may not see. */
export const useInaccessibleFields = () => accessibility
