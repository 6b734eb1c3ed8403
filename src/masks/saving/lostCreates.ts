import { useCallback, useEffect, useRef } from 'react'
import { notifyOnce } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { isPassing, reconnected } from '../../data/apiClient.tsx'
import { baseFilters } from '../../data/baseFilters.ts'
import { useEntityEvents } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyRequest, DataFilter } from '../../data/request.ts'
import { dayOf } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual, useStable } from '../../lib/equal.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'

/** 'missing': the server has not stored the record. 'unknown': it may have, so the record must not be created again. */
type Unfound = 'missing' | 'unknown'

/**
 * Finds new records whose save was not answered. The server does not recognise a repeated request, so without this the
 * next attempt would store a second record. Call the returned function before each attempt: the record must have a
 * higher id than all earlier ones. It returns the function that looks for the record, given the sent values and what to
 * call it in a question. `kind` is the condition for records that have ids of their own within the entity.
 */
export function useLostCreates(entity: EntityType, isNew: boolean, kind: DataFilter = []) {
  const filter = useStable([...(baseFilters[entity] ?? []), ...kind])
  const read = useReadRecords()
  const user = useUser()?.benutzerCode
  const { confirm } = useDialogs()
  const order = orderOf(entity)
  const newest = useRef<number>(undefined)
  useEffect(() => {
    if (!isNew) return
    const look = () =>
      read(requestOf(entity, [order], filter), 1).then(
        ([record]) => {
          // Ids that are no numbers have no order.
          const last = record?.[order]
          if (typeof last !== 'string') newest.current = Math.max(last ?? 0, newest.current ?? 0)
        },
        () => {},
      )
    void look()
    const back = reconnected.subscribe(() => newest.current === undefined && void look())
    return () => back.unsubscribe()
  }, [isNew, entity, read, filter, order])
  useEntityEvents((event) => {
    const saved = event.type === 'upsert' && event.entity === entity && event.data
    if (!saved || !isOfKind(saved, kind)) return
    const last = saved[order]
    if (newest.current !== undefined && typeof last === 'number') newest.current = Math.max(last, newest.current)
  })

  return useCallback(() => {
    const before = newest.current
    return async (sent: AnyRecord, name?: string): Promise<number | Unfound> => {
      const ask = () =>
        confirm({
          title: [name, t('ALERTS.MAYBE_SAVED.TITLE')].filter(Boolean).join(': '),
          description: t('ALERTS.MAYBE_SAVED.DESCRIPTION'),
          confirmLabel: t('ALERTS.MAYBE_SAVED.REPEAT'),
          cancelLabel: t('ALERTS.BTN_ABORT'),
        }).then((isWanted): Unfound => (isWanted ? 'missing' : 'unknown'))
      if (before === undefined) return ask()
      const creator = creatorFields.find((name) => name in entityDefinitions[entity].fieldDefinitions)
      const values = comparableValues(entity, sent)
      const fields = ['id', ...Object.keys(values), ...(creator ? [creator] : [])]
      try {
        const later = await read(requestOf(entity, fields, [{ [order]: { $gt: before } }, ...filter]))
        const own = later.filter((record) => !creator || !record[creator] || record[creator] === user)
        return foundAmong(own, values) ?? (await ask())
      } catch (error) {
        if (!isPassing(error)) return ask()
        // The server still does not answer, so another attempt would fail, too.
        notifyOnce({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error: error as Error })
        return 'unknown'
      }
    }
  }, [entity, read, user, confirm, filter, order])
}

const isOfKind = (record: AnyRecord, kind: DataFilter) =>
  kind.flatMap(Object.entries).every(([name, condition]) => isEqual(condition, { $eq: record[name] }))

const creatorFields = ['creatorId', 'creatorUserId', 'createdByUserCode']

/** The field whose numbers rise with each new record. */
const orderOf = (entity: EntityType) => (entity === 'ticket' ? 'number' : 'id')

/** Requests the newest records first. */
const requestOf = (entity: EntityType, fields: readonly string[], filter: DataFilter): AnyRequest => ({
  untyped: true,
  entity,
  data: Object.fromEntries(fields.map((name) => [name, null])),
  filter,
  sort: [{ field: orderOf(entity), direction: 'DESCENDING' }],
  background: true,
})

/** The sent values that the server returns as they are. It can fill in empty ones. */
function comparableValues(entity: EntityType, sent: AnyRecord): AnyRecord {
  const { fieldDefinitions } = entityDefinitions[entity]
  const isComparable = (name: string) =>
    Object.hasOwn(fieldDefinitions, name) && !fieldDefinitions[name]!.entity && typeof sent[name] !== 'object'
  return Object.fromEntries(
    Object.entries(sent).filter(([name, value]) => value && name !== 'id' && isComparable(name)),
  )
}

/**
 * Returns the id of the record with the sent values, or undefined if a record is similar. `records` begins with the
 * newest. The oldest match counts, because the server may have copied the record, for example for each further file.
 */
function foundAmong(records: readonly AnyRecord[], sent: AnyRecord): number | 'missing' | undefined {
  const names = Object.keys(sent)
  const differencesOf = (record: AnyRecord) => names.filter((name) => !isSame(sent[name], record[name])).length
  const same = names.length ? records.findLast((record) => !differencesOf(record)) : undefined
  if (same) return same.id
  return records.some((record) => 2 * differencesOf(record) <= names.length) ? undefined : 'missing'
}

/** Ignores what the server changes in a value: the time zone and seconds of a moment, and the markup of a text. */
function isSame(sent: unknown, stored: unknown) {
  const [a, b] = [String(sent), String(stored ?? '')]
  if (a === b) return true
  if (!DATE.test(a) || !DATE.test(b)) return wordsOf(a) === wordsOf(b)
  if (a.length === DAY_LENGTH || b.length === DAY_LENGTH) return dayOf(a) === dayOf(b)
  return Math.abs(Date.parse(a) - Date.parse(b)) < 60_000
}
const DATE = /^\d{4}-\d\d-\d\d(T|$)/
const DAY_LENGTH = 10
const wordsOf = (text: string) =>
  new DOMParser().parseFromString(text, 'text/html').body.textContent?.replaceAll(/\s/g, '')
