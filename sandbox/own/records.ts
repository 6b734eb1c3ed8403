// Deletes, duplicates, groups and looks up records of any kind.
import { recordKindNames, recordKinds } from '../../src/model/kinds.ts'
import { own } from '../context.ts'
import { createdBy } from '../history.ts'
import { keyOf } from '../model.ts'
import { grouped } from '../query.ts'
import { afterDelete, afterSave, whyNotDelete } from '../rules.ts'
import { entityOf } from './history.ts'

export default {
  deleteEntity: own(({ objectType, keys }, context) => {
    const { sandbox, store, tenant, user } = context
    // Only comments can be deleted from a history.
    const entity = objectType === 'EVENT_ITEM' ? 'commentEvent' : entityOf(objectType)
    const errorMessages = keys.flatMap((primaryKey: string) => {
      const holder = sandbox.locks.holder(tenant, objectType, primaryKey)
      const row = entity ? store.get(entity, primaryKey) : null
      const refusal = !row
        ? { message: 'Datensatz nicht gefunden.', type: 'NOT_FOUND' }
        : holder && holder.code !== user.code // the user's own lock does not prevent deletion: forms delete the record that they have locked
          ? { message: `Gesperrt durch ${holder.anzeigename}.`, type: 'LOCKED' }
          : { message: whyNotDelete[entity!]?.(row, context), type: 'IN_USE' }
      if (refusal.message) return [{ primaryKey, ...refusal }]
      store.remove(entity!, primaryKey, user.code)
      afterDelete[entity!]?.(row!, context)
      return []
    })
    return { deletedRecords: keys.length - errorMessages.length, errorMessages }
  }),

  duplicateEntity: own(({ request }, context) => {
    const { store, user } = context
    const entity = recordKindNames.find((entity) => recordKinds[entity].copiedAs === request.sourceEntityType)!
    const source = store.get(entity, request.sourceEntityCode ?? request.sourceEntityId)
    if (!source) return { errorType: 'NOT_FOUND', errorMessage: 'Datensatz nicht gefunden.' }
    const title = ['titel', 'betreff', 'name'].find((field) => source[field] != null) ?? 'titel'
    const copy = store.put(
      entity,
      {
        ...source,
        ...createdBy(entity, user),
        [keyOf(entity)]: undefined,
        insertTime: undefined,
        // The duplicate of an attendee's copy is an independent appointment.
        ...(entity === 'appointment' && { parentCode: 0 }),
        [title]: `${source[title] ?? ''} ${request.textSuffix}`,
      },
      { by: user.code },
    )
    afterSave[entity]?.(copy, context)
    return { duplicatedObjectCode: copy[keyOf(entity)], duplicatedObjectId: copy.id, generatedObject: copy }
  }),

  getLookups: own(({ type, codes }, { store }) =>
    store.all('lookUp').filter(({ objArt, code }) => objArt === type && (!codes?.length || codes.includes(code))),
  ),

  getCustomFieldDefinition: own(({ tableType }, { store }) =>
    store.all('customFieldDefinition').filter((field) => field.tableType === tableType),
  ),

  groupBy: own(({ query, page, size }, { store }) => {
    const entity = entityOf(query.entityType)
    if (!entity) throw new Error(`No entity for ${query.entityType}.`)
    return grouped(entity, query, page ?? 0, size ?? 100, store)
  }),
}
