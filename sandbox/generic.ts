// The operations that work the same for every entity: lists, look-ups and upserts with relations.
import { GraphQLError } from 'graphql'
import type { Context, Resolve } from './context.ts'
import { createdBy, noteChanges } from './history.ts'
import { definitionOf, inServerWords, keyOf } from './model.ts'
import { type ListArgs, list } from './query.ts'
import {
  afterRelation,
  afterSave,
  beforeSave,
  type RelationRule,
  relationActions,
  relationRules,
  storedInside,
} from './rules.ts'
import { requiredFields } from './seed/settings.ts'
import type { Row } from './store.ts'

export const genericQuery =
  (entity: string, paged: boolean): Resolve =>
  (args: ListArgs, { store }) => {
    const page = list(entity, args, store)
    return paged ? page : page.data
  }

/** The changes to a relation, which is a list inside the record. */
type RelationChange = { add?: Row[]; addModify?: Row[]; modify?: Row[]; remove?: unknown[]; set?: unknown[] }

export const genericMutation = (entity: string, name: string): Resolve | undefined => {
  if (!/^(upsert|updateBenutzer$)/.test(name)) return undefined
  return (
    { input, relations, drySave }: { input: Row; relations?: Record<string, RelationChange>; drySave?: boolean },
    context: Context,
  ) => {
    const { store, user } = context
    const key = input[keyOf(entity)]
    const old = store.get(entity, key)
    if (key && !old && !storedInside.includes(entity))
      throw new GraphQLError('Den Datensatz gibt es nicht mehr.', { extensions: { code: 'NOT_FOUND' } })
    checkKinds(entity, input, old ?? store.all(entity)[0])
    const values: Row = { ...(!old && createdBy(entity, user)), ...input }
    const custom = input.customFields as Row[] | undefined
    if (custom)
      values.customFields = changeList(
        (old?.customFields as Row[]) ?? [],
        { addModify: custom },
        'customField',
        context,
        'key',
      )
    const changed = Object.entries(relations ?? {}).filter(([, changes]) => changes)
    for (const [relation, changes] of changed) {
      const action = relationActions[`${entity}.${relation}`] ?? relationActions[relation]
      if (action) {
        Object.assign(values, action(old ?? {}, changes, context))
        continue
      }
      const field = fieldOfRelation(entity, relation)
      if (!field) continue
      const rule = relationRules[relation]
      const rows = (old?.[field.alias] as Row[]) ?? []
      values[field.alias] = changeList(rows, inStoredWords(changes, rule), field.entity, context, rule?.key)
    }
    const next = beforeSave[entity]?.({ ...old, ...values }, context) ?? values
    checkRequired(entity, old ? input : next, !old)
    if (drySave) return { ...old, ...next, __typename: definitionOf(entity).remote.fragmentName }
    const saved = store.put(entity, next, { by: user.code })
    if (old) noteChanges(entity, old, saved, input, context)
    for (const [relation, changes] of changed) afterRelation[relation]?.(saved, changes, context)
    afterSave[entity]?.(saved, context)
    return saved
  }
}

function fieldOfRelation(entity: string, relation: string) {
  const alias = relationRules[relation]?.field ?? relation
  const found = Object.entries(definitionOf(entity).fieldDefinitions).find(
    ([name, field]) =>
      typeof field.entity === 'string' &&
      (field.alias === alias || (relation === 'attachements' && /^(attach|file$)/.test(name))),
  )
  return found && { alias: found[1].alias, entity: found[1].entity as string }
}

const inStoredWords = ({ add, addModify, modify, ...rest }: RelationChange, rule?: RelationRule): RelationChange =>
  rule
    ? { ...rest, addModify: [...(modify ?? []), ...(addModify ?? []), ...(add ?? [])].map(rule.row) }
    : { add, addModify, modify, ...rest }

export function changeList(
  rows: Row[],
  changes: RelationChange,
  entity: string,
  { sandbox, store, user }: Context,
  key = keyOf(entity),
): Row[] {
  const __typename = definitionOf(entity).remote.fragmentName
  let next = rows.filter((row) => !changes.remove?.map(String).includes(String(row[key])))
  if (changes.set) next = changes.set.map((id) => store.get(entity, id) ?? { __typename, [key]: id })
  const isFile = !!definitionOf(entity).fieldDefinitions.fileInfos
  for (const change of [...(changes.modify ?? []), ...(changes.addModify ?? []), ...(changes.add ?? [])]) {
    const values = isFile
      ? inServerWords(entity, fileValues(change, sandbox.files.infos(String(change.tempFileId))))
      : change
    const at = next.findIndex((row) => change[key] && row[key] === change[key])
    if (at >= 0) next[at] = { ...next[at], ...values }
    else {
      const now = new Date().toISOString()
      const about = { date: now, insertTime: now, lastModificationDate: now, userId: user.code, user }
      next.push({
        __typename,
        ...(isFile && inServerWords(entity, about)),
        ...values,
        [key]: change[key] || sandbox.nextNumber(),
      })
    }
  }
  return next
}

/** The name of an attachment's file. Each kind of attachment uses another field. */
const fileValues = ({ name, note }: Row, fileInfos: Row | undefined) => {
  const fileName = name ?? fileInfos?.fileEntityFilename
  const names = {
    name: fileName,
    fileName,
    localFilename: fileName,
    displayName: fileName,
    displayFilename: fileName,
    fileDisplayname: fileName,
  }
  return { ...(fileName ? names : {}), ...(fileInfos && { fileInfos }), ...(note != null && { note }) }
}

/** Refuses empty required fields: all of a new record, and the changed ones of a stored record. */
function checkRequired(entity: string, values: Row, isNew: boolean) {
  for (const name of requiredFields[entity] ?? []) {
    const field = name[0]!.toLowerCase() + name.slice(1)
    if ((!isNew && !(field in values)) || String(values[field] ?? '').trim()) continue
    throw new GraphQLError(`${definitionOf(entity).remote.fragmentName}.${name} is required.`, {
      extensions: { code: 'INVALID_VALUE', data: { info: { Property: name } } },
    })
  }
}

/** Refuses values of the wrong type. The types are derived from the stored records. */
function checkKinds(entity: string, input: Row, example: Row | undefined) {
  for (const [field, value] of Object.entries(input)) {
    const known = example?.[field]
    if (value == null || known == null || typeof value === typeof known) continue
    if (typeof known === 'number' && value !== '' && !Number.isNaN(Number(value))) continue
    throw new GraphQLError(
      `${definitionOf(entity).remote.fragmentName}.${field} holds a ${typeof known}, not a ${typeof value}.`,
      { extensions: { code: 'INVALID_VALUE', data: { info: { Property: field } } } },
    )
  }
}
