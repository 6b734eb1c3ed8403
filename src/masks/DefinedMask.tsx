import { type ReactNode, useMemo, useState } from 'react'
import { useCustomFields } from '../data/customFields.tsx'
import { type LockSubject, ObjectLockProvider, useObjectLock } from '../data/locks.tsx'
import { useStable } from '../lib/equal.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import type { MaskProps } from '../ui/screens/screens.tsx'
import { useStackRouteMatch } from '../ui/stack/routes.ts'
import { useStackPlace } from '../ui/stack/StackProvider.tsx'
import { toFormCustomFields } from './fields/customFields.ts'
import { AttachmentsProvider } from './files/attachments.tsx'
import { MaskLockProvider } from './frame/MaskLockProvider.tsx'
import { PendingMask } from './frame/PendingMask.tsx'
import { MaskContextProvider, MaskRightsContext, useMaskConfig, useMaskContextValue } from './mask.tsx'
import { OpenForm } from './OpenForm.tsx'
import { type FormDefinition, readRecord } from './record/form.ts'
import { useEntityRights } from './record/useEntityRights.ts'
import { useNewRecord } from './record/useNewRecord.ts'
import { useRecordNews } from './record/useRecordNews.ts'
import { useRecordSource } from './record/useRecordSource.ts'
import { type FormValues, normalizeMaskValues } from './record/values.ts'

interface Props extends MaskProps {
  form: FormDefinition
}

/** Loads, shows and saves a record as its form definition describes. */
export function DefinedMask(props: Props) {
  return (
    <ObjectLockProvider>
      <Lifecycle {...props} />
    </ObjectLockProvider>
  )
}

function Lifecycle({ form, ...props }: Props) {
  const [createdId, setCreatedId] = useCreatedId()
  const mask = useMaskConfig({ ...props, id: createdId ?? props.id })
  const { useSource = useRecordSource, useRights = useEntityRights } = form

  const customFields = useCustomFields({ entity: form.customFieldsOf?.(mask) ?? form.entity })
  const created = useNewRecord(form, mask)
  const source = useSource(mask, form, created)
  useRecordNews(form, mask, source)
  const { record } = source
  const fresh = useMemo(() => {
    const values = record ? readRecord(form, record) : mask.isCreateMode && normalizeMaskValues(created.values)
    return values ? toFormCustomFields(values, customFields) : undefined
  }, [record, mask, created.values, form, customFields])

  // The form opens when the record is loaded, and then stays open, whatever happens to the source.
  const [data, setData] = useState<FormValues>()
  if (source.state === 'ready' && fresh && fresh !== data) setData(fresh)

  const rights = useStable(useRights(mask, data))
  const forcedObjectType = form.objectType?.(mask)
  const objectType = forcedObjectType ?? ObjectTypeByEntity[form.entity]
  const context = useMaskContextValue({ ...mask, data, customFields, objectType })
  return (
    <MaskContextProvider value={context}>
      <MaskRightsContext value={rights}>
        {/* Only users who may edit the record lock it. */}
        {mask.isEditMode && rights.update && (
          <HeldRecord
            subEntityType={form.entity}
            subEntityIds={[String(mask.id)]}
            forcedObjectType={forcedObjectType}
          />
        )}
        <OwnLock form={form} isReadOnly={!!data && source.isReadOnly}>
          <AttachmentsProvider form={form} data={data}>
            {data ? (
              <OpenForm
                form={form}
                data={data}
                source={source}
                created={created}
                openTab={props.openTab}
                onCreated={(record) => {
                  setCreatedId(record.id)
                  props.onCreated?.(record)
                }}
                onAfterSave={props.onAfterSave}
              />
            ) : (
              <PendingMask form={form} source={source} openTab={props.openTab} />
            )}
          </AttachmentsProvider>
        </OwnLock>
      </MaskRightsContext>
    </MaskContextProvider>
  )
}

/** A separate component, so that an answer about the lock does not redraw the form. */
function HeldRecord(subject: LockSubject) {
  useObjectLock(subject, subject.subEntityIds)
  return null
}

const noReason = () => undefined

interface OwnLockProps {
  form: FormDefinition
  isReadOnly?: boolean
  children: ReactNode
}

function OwnLock({ form, isReadOnly = false, children }: OwnLockProps) {
  const { useLockReason = noReason } = form
  const reason = useLockReason()
  return (
    <MaskLockProvider forceLock={isReadOnly || !!reason} lockReason={reason}>
      {children}
    </MaskLockProvider>
  )
}

/**
 * The id of a record created with "Save now", which the form then continues to edit. If the address does not contain
 * it, the view stores it, so that it is still known when the user returns from a later view.
 */
function useCreatedId() {
  const { getCurrentViewState, setCurrentViewState } = useStackPlace()
  const isNamed = !!useStackRouteMatch()
  const [id, setId] = useState(() => (isNamed ? undefined : getCurrentViewState<number | string>('createdId')))
  const keep = (created: number | string) => {
    setId(created)
    setCurrentViewState('createdId', created)
  }
  return [id, keep] as const
}
