import { createContext, type ReactNode, use, useCallback, useMemo, useState } from 'react'
import { appConfig } from '../core/deployment.ts'
import type { CustomFieldInfo } from '../data/customFieldsContext.ts'
import { useStable } from '../lib/equal.ts'
import { useLatest } from '../lib/useLatest.ts'
import { useRequired } from '../lib/useRequired.ts'
import type { EntityType } from '../model/index.ts'
import type { ObjectType } from '../model/server/objectTypeNames.ts'
import { NEW_RECORD_ID } from '../ui/screens/openMask.tsx'
import type { MaskProps } from '../ui/screens/screens.tsx'
import { hasUnsentComment, noComments, type UnsentComments, UnsentCommentsContext } from './history/unsentComments.ts'
import type { FormValues } from './record/values.ts'

type MaskMode = 'create' | 'edit'

/** What is edited, as defined by the caller that opened the form. */
export interface MaskConfig {
  /** Undefined on pages that use tabs and controls without a record. */
  entity?: EntityType
  entityVariant?: string
  id?: MaskProps['id']
  mode: MaskMode
  isCreateMode: boolean
  isEditMode: boolean
  /** The entity is not enabled yet: its form tells the user and does not save. */
  wip: boolean
  params: Record<string, string>
  template?: MaskProps['template']
}

/** Returns the mask of a new record after the server has stored it. */
export const maskOfStored = <M extends MaskConfig>(mask: M, id: MaskConfig['id']): M => ({
  ...mask,
  id,
  mode: 'edit',
  isCreateMode: false,
  isEditMode: true,
})

export interface MaskContextFields extends MaskConfig {
  /** The initial values of the form. */
  data?: FormValues
  customFields?: CustomFieldInfo[]
  /** The server's type of the record. */
  objectType?: ObjectType
}

const NO_PARAMS = {}

export function useMaskConfig(props: MaskProps): MaskConfig {
  const { entity, entityVariant, id, params, template } = useStable({
    entity: props.entity,
    entityVariant: props.entityVariant,
    id: props.id,
    params: props.params ?? NO_PARAMS,
    template: props.template ?? null,
  })
  return useMemo(
    () => maskConfigOf({ entity, entityVariant, id, params, template }),
    [entity, entityVariant, id, params, template],
  )
}

export function maskConfigOf({ entity, entityVariant, id, params = NO_PARAMS, template }: MaskProps): MaskConfig {
  const isCreateMode = id === undefined || id === null || id === NEW_RECORD_ID
  const mode = isCreateMode ? 'create' : 'edit'
  const wip = !appConfig.entities[entity]
  return { entity, entityVariant, id, mode, isCreateMode, isEditMode: !isCreateMode, wip, params, template }
}

/** Returns the fields as an object that stays the same until one of them changes. */
export function useMaskContextValue(fields: MaskContextFields): MaskContextFields {
  const { entity, entityVariant, id, mode, isCreateMode, isEditMode, wip, params, template } = fields
  const { data, customFields, objectType } = fields
  const config = useMemo(
    () => ({ entity, entityVariant, id, mode, isCreateMode, isEditMode, wip, params, template }),
    [entity, entityVariant, id, mode, isCreateMode, isEditMode, wip, params, template],
  )
  return useMemo(() => ({ ...config, data, customFields, objectType }), [config, data, customFields, objectType])
}

const MaskContext = createContext<MaskContextFields | undefined>(undefined)
/** The part that every control reads. It is separate because it does not change with the record. */
const MaskKindContext = createContext<Partial<Pick<MaskConfig, 'entity' | 'mode'>>>({})

/** Separate from the text of the comment, so that typing a comment does not redraw the form. */
const HasCommentContext = createContext(false)

interface MaskContextProviderProps {
  value: MaskContextFields
  children: ReactNode
}

export function MaskContextProvider({ value, children }: MaskContextProviderProps) {
  const [unsent, setUnsent] = useState(noComments)
  const changeUnsent = useCallback(
    (changes: Partial<UnsentComments>) => setUnsent((before) => ({ ...before, ...changes })),
    [],
  )
  const latest = useLatest(unsent)
  const kept = useMemo(
    () => ({ unsent, changeUnsent, getUnsent: () => latest.current }),
    [unsent, changeUnsent, latest],
  )
  const { entity, mode } = value
  const kind = useMemo(() => ({ entity, mode }), [entity, mode])
  return (
    <MaskKindContext value={kind}>
      <UnsentCommentsContext value={kept}>
        <HasCommentContext value={hasUnsentComment(unsent)}>
          <MaskContext value={value}>{children}</MaskContext>
        </HasCommentContext>
      </UnsentCommentsContext>
    </MaskKindContext>
  )
}

/** Whether there is an unsent comment. */
export const useHasComment = () => use(HasCommentContext)

/** The kind of the edited record; empty outside a form. */
export const useMaskKind = () => use(MaskKindContext)

export const useMask = () => useRequired(MaskContext, 'useMask must be used within a <MaskContextProvider>')

export interface MaskRights {
  create: boolean
  read: boolean
  update: boolean
  delete: boolean
}

/** The user's rights for this kind of record. Without a form everything is allowed. */
export const MaskRightsContext = createContext<MaskRights>({ create: true, read: true, update: true, delete: true })
export const useMaskRights = () => use(MaskRightsContext)

/** Whether the user may save the values of this form. */
export function useMayEdit() {
  const rights = useMaskRights()
  const { mode } = useMaskKind()
  return mode === 'create' ? rights.create : mode === 'edit' ? rights.update : true
}
