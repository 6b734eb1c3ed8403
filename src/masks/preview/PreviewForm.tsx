import {
  createContext,
  type MouseEvent,
  type ReactNode,
  use,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { ObjectLockProvider } from '../../data/locks.tsx'
import { fieldsOfRights, usePermissions } from '../../data/permissions.ts'
import type { AnyRequest, AnyShape } from '../../data/request.ts'
import { entityName, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import { entityDefinitions } from '../../model/index.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { createOpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { FormForFields, PlaceholderContext } from '../fields/binding.tsx'
import { MaskLockProvider } from '../frame/MaskLockProvider.tsx'
import { MaskContextProvider, MaskRightsContext, useMaskConfig, useMaskContextValue } from '../mask.tsx'
import { idLinkEffects, useFieldChangeEffects } from '../record/fieldEffects.ts'
import { effectsOf, idLinksOf } from '../record/linkedRecords.ts'
import { consequencesOf, objectionTo, type RecordRules, refusedChanges, rulesOnScreen } from '../record/record.ts'
import { type FormValues, normalizeMaskValues } from '../record/values.ts'
import { placeOf } from '../saving/editorPlace.ts'
import { useKeptForm } from '../saving/useRecordEditor.ts'
import { commonValues } from './commonValues.ts'
import { PreviewEditBanner, useHolder } from './PreviewEditBanner.tsx'
import { PreviewTitleInput } from './PreviewTitleInput.tsx'
import { PreviewWrapper } from './PreviewWrapper.tsx'
import { RecordGone, useTellOpenEntries, useUnsentChanges } from './unsentChanges.tsx'
import { tellNotPossible } from './useFreshLock.ts'
import { useKeepSaved, useLoadAhead, useReadByIds, useRecordsByIds } from './useRecordsByIds.ts'
import { EditEventsContext, type SavingRules, useSelfSaving } from './useSelfSaving.ts'

/** The preview shows only one of several selected records. It is read-only, because a change would miss the others. */
export const ReadingContext = createContext(false)

interface Props extends PreviewProps, Pick<SavingRules, 'relations'> {
  /** The rules of the record, as in its form. Only needed if the fields have rules. */
  record?: RecordRules
  /** The fields to load. `fieldsOf` provides their controls, as in a form. */
  fields: AnyShape
  /** Further variables of the request. */
  vars?: AnyRequest['vars']
  /** The field that contains the record's title. */
  title: string
  /** Names a record without a title. */
  substitute?: (record: FormValues) => string
  /** The field with the number that users know. */
  number?: string
  /** The title can only be changed in the form. Always true for records that are saved through a draft. */
  isTitleFixed?: boolean
  /** Shown before the title. */
  mark?: ReactNode
  /** The content cannot be shown for several records together: the preview shows the first one, to read only. */
  showsOne?: boolean
  /** Is not shown and only sends the changes that the user has left. */
  isSender?: boolean
  children?: ReactNode
}

/**
 * The preview of selected records, whose fields can be edited in place. It is a small form that saves itself: choices
 * immediately, typed text when the user leaves the field. For several records it shows their common values.
 */
export function PreviewForm({ record: given, fields: shown, showsOne = false, ...props }: Props) {
  const { entity, vars, onClose } = props
  const ids = useMemo(() => (showsOne ? props.ids.slice(0, 1) : props.ids), [showsOne, props.ids])
  const record = useMemo(() => given ?? { entity }, [given, entity])
  const rules = useMemo(() => rulesOnScreen({ ...fieldsOfRights(entity), ...shown }, record), [entity, shown, record])
  const { fields } = rules
  const t = useT()
  const [openEntries] = useState(createOpenEntries)
  const isHeld = useIsChoiceComing(openEntries)
  const { records, key, isOld, isMissing, failed, refetch } = useRecordsByIds(entity, ids, fields, vars, isHeld)
  // The previous records stay visible only while the new ones are loading.
  if (records && !isMissing && !(isOld && failed))
    // Each record has its own form and lock, so that a save in progress belongs to the previous record.
    return (
      <ObjectLockProvider key={key}>
        <ReadingContext value={showsOne && props.ids.length > 1}>
          <OpenEntriesContext value={openEntries}>
            <OpenPreview {...props} record={record} rules={rules} records={records} isOld={isOld} />
          </OpenEntriesContext>
        </ReadingContext>
      </ObjectLockProvider>
    )
  return (
    <PreviewWrapper onClose={onClose} isPartOfPage={props.isPartOfPage}>
      {failed ? (
        <FailedAlert text={t('MASK.RECORD_NOT_LOADED')} onTryAgain={refetch} />
      ) : isMissing ? (
        <RecordGone place={placeOf(entity, ids)} />
      ) : (
        <ComingPart />
      )}
    </PreviewWrapper>
  )
}

/** How long a preview waits for a choice, in ms. Then it names what was typed and shows the next record. */
const PATIENCE = 5000

/** Whether the user has confirmed a search that is not answered yet. They may already have selected another record. */
function useIsChoiceComing({ subscribe, stateOf }: ReturnType<typeof createOpenEntries>) {
  const isComing = useSyncExternalStore(subscribe, () => stateOf() === 'coming')
  const [isOverdue, setOverdue] = useState(false)
  useEffect(() => {
    if (!isComing) return
    const timer = setTimeout(() => setOverdue(true), PATIENCE)
    return () => {
      clearTimeout(timer)
      setOverdue(false)
    }
  }, [isComing])
  return isComing && !isOverdue
}

function OpenPreview({
  records,
  isOld,
  record,
  rules,
  vars,
  title,
  substitute,
  number,
  isTitleFixed,
  relations,
  isSender,
  children,
  ...props
}: Omit<Props, 'fields' | 'record' | 'showsOne'> & Shown) {
  const { fields } = rules
  useLoadAhead(props.entity, props.neighbours ?? [], fields, vars)
  const t = useT()
  const isReading = use(ReadingContext)
  const { entity } = props
  const common = useMemo(() => commonValues(records), [records])
  const ids = records.map(({ id }) => id)
  const place = placeOf(entity, ids)
  const form = useKeptForm(place, common)
  const isSeveral = records.length > 1
  // The form only has the common values of several records, so the other effects are computed for each of them.
  const effects = useMemo(() => (isSeveral ? idLinkEffects(idLinksOf(rules)) : effectsOf(rules)), [isSeveral, rules])
  useFieldChangeEffects(effects, form, use(OpenEntriesContext))
  const read = useReadByIds(entity, ids, fields, vars)
  const keepSaved = useKeepSaved(entity, ids, fields, vars)
  const holder = useHolder(ids)
  const consequences = (changes: FormValues, stored: FormValues) =>
    isSeveral ? consequencesOf(record, changes, normalizeMaskValues(stored)) : undefined
  const objection = (changes: FormValues, stored: FormValues) => {
    const reason = objectionTo(record, { ...stored, ...changes, ...consequences(changes, stored) }, stored)
    return reason && { reason, fields: refusedChanges(record, changes, stored) }
  }
  // While the records of another selection are loading, these still belong to the previous one.
  const selected = useLastDefined(isOld ? undefined : props.ids.length) ?? records.length
  const chosen = `${selected} ${t('COMMON.CHOSEN')}`
  const hint = substitute?.(common)
  const name = isSeveral ? chosen : common[title] || hint || ''
  const closeTold = useTellOpenEntries(place, name)
  const onLeft = useUnsentChanges({
    place,
    name,
    // Several records are only changed after a question, which would come unexpectedly.
    sender: !isSeveral && (
      <PreviewForm {...{ entity, ids, record, fields, vars, title, substitute, relations }} isSender />
    ),
    isSender,
  })
  const saving = useSelfSaving({
    entity,
    records,
    selected,
    fields,
    title,
    form,
    common,
    read,
    onSaved: (saved) => {
      keepSaved(saved)
      closeTold()
    },
    holder,
    isSender,
    place,
    effects,
    onLeft,
    relations,
    consequences,
    objection,
  })

  const { canEdit } = usePermissions().untypedPermissions(entity)
  const mayEdit = !isReading && records.every(canEdit)
  const rights = useMemo(() => ({ create: false, read: true, update: mayEdit, delete: false }), [mayEdit])
  // Only a single record has a history.
  const objectType = ids.length === 1 ? ObjectTypeByEntity[entity] : undefined
  const mask = useMaskContextValue({ ...useMaskConfig({ entity, id: ids[0] }), objectType })
  const events = {
    ...saving,
    onClick: ({ target }: MouseEvent) => {
      if (isReading || !(target as Element).closest('[data-disabled]')) return
      if (holder) tellNotPossible(t('MASK.MASK_OPENED_BY', { userName: holder.displayName }))
      else if (!mayEdit) tellNotPossible(t('COMMON.NO_EDIT_RIGHT'))
    },
  }
  const placeholder = useMemo(
    () => (value: unknown) => (isSeveral && value === undefined ? `(${t('COMMON.MULTIPLE')})` : '-'),
    [isSeveral, t],
  )
  const isPhone = !useIsScreenFrom('sm')
  const known = number && common[number]
  const kind = (isPhone || known) && !isSeveral && [entityName(entity), known].filter(Boolean).join(' ')
  const isFixed = isTitleFixed || !entityDefinitions[entity].remote.mutations?.upsert
  const heading = isSeveral || isFixed || isReading ? name : <PreviewTitleInput name={title} hint={hint} {...events} />
  return (
    <MaskContextProvider value={mask}>
      <MaskRightsContext value={rights}>
        <MaskLockProvider forceLock={!!holder}>
          <FormForFields form={form}>
            <PlaceholderContext value={placeholder}>
              <EditEventsContext value={events}>
                <PreviewWrapper {...props} title={heading} overline={(!isReading && kind) || undefined} isOld={isOld}>
                  <PreviewEditBanner ids={ids} selected={selected} />
                  {children}
                </PreviewWrapper>
              </EditEventsContext>
            </PlaceholderContext>
          </FormForFields>
        </MaskLockProvider>
      </MaskRightsContext>
    </MaskContextProvider>
  )
}

interface Shown {
  record: RecordRules
  rules: ReturnType<typeof rulesOnScreen>
  records: readonly FormValues[]
  isOld: boolean
}
