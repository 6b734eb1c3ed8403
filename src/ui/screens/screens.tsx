import { type ComponentType, createContext, type ReactNode, Suspense, useEffect, useMemo, useReducer } from 'react'
import type { AnyRequest, DataFilter } from '../../data/request.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { EntityType } from '../../model/index.ts'
import type { Conversion } from '../layers/ConvertPopover.tsx'
import { useTypedAhead } from './useTypedAhead.ts'

/** The props of every edit form. */
export interface MaskProps {
  entity: EntityType
  entityVariant?: string
  /** Undefined, null or "new" creates a record. 0 is a valid id. */
  id?: number | string | null
  /** The record whose values a new one copies. */
  template?: { entity: EntityType; id: number | string } | null
  openTab?: string
  params?: Record<string, string>
  /** Called when the form has saved the record and closes. */
  onAfterSave?: (record: Record<string, unknown>) => void
  /** Called when the form has created the record and stays open. */
  onCreated?: (record: Record<string, unknown>) => void
  analyticsEntryPoint?: string
}

export interface OpenMaskRequest {
  entity: EntityType
  id?: number | string | null
  template?: MaskProps['template']
  openTab?: string
  params?: Record<string, string>
}

/** Opens a form from the current place. `getHref` returns its address, if it has one. `prepare` loads its record. */
export interface OnOpenMask {
  handler: (request: OpenMaskRequest) => void
  prepare?: (request: OpenMaskRequest) => void
  getHref?: (request: OpenMaskRequest) => string
}

/** The props of every preview. It shows selected records, several of them if they are of the same kind. */
export interface PreviewProps {
  entity: EntityType
  ids: readonly (number | string)[]
  /** The records that the user may select next. They are loaded in advance. */
  neighbours?: readonly (number | string)[]
  /** Without it the preview cannot be closed. */
  onClose?: () => void
  /** Each is undefined if the action is not available. */
  onEdit?: () => void
  onShare?: () => void
  convert?: Conversion
  /** Further buttons for its header. */
  actions?: ReactNode
  /** The page around it already shows the name and the actions of the record. */
  isPartOfPage?: boolean
  /** The contact of the shown company that the user wants to see. */
  person?: ChosenPerson
}

export interface ChosenPerson {
  id?: number
  choose: (id: number | undefined) => void
}

export interface ListProps {
  entityType: EntityType
  /** Applies in addition to the user's filters. */
  prefilter?: DataFilter | null
  /** The list is the page itself, so its filters and sort order are in the address. */
  isPage?: boolean
  /** The user selects records for another screen. */
  choose?: 'one' | 'several'
  /** Receives a record after a double click or Enter, instead of its form. */
  onChoose?: (id: number | string) => void
  /** Shown above the list, with access to its state. */
  children?: ReactNode
}

export interface PickFromListProps {
  open: boolean
  onClose: () => void
  entity: EntityType
  multiple?: boolean
  prefilter?: DataFilter
  onConfirm: (ids: readonly (number | string)[]) => void
}

/**
 * A screen whose code loads when it is first shown or when `preload` is called. `preload` returns undefined if the code
 * has already loaded.
 */
export type Screen<Props> = ComponentType<Props> & { preload?: () => Promise<void> | undefined }

/** An edit form. Once its code has loaded, `recordOf` returns the request for its record. */
type MaskScreen = Screen<MaskProps> & {
  loaded?: () => { recordOf?: (props: MaskProps) => AnyRequest | undefined } | null
}

/** Screens that this folder opens without importing them. The tables in app/ fill it. */
export interface Screens {
  masks: Partial<Record<EntityType, MaskScreen>>
  /** Shown for entities without a form. */
  MaskPlaceholder: ComponentType<MaskProps>
  lists: Partial<Record<EntityType, Screen<ListProps>>>
  /** Previews of selected records, beside their list or elsewhere. */
  previews: Partial<Record<EntityType, Screen<PreviewProps>>>
  /** A dialog with the list of an entity to select from. */
  PickFromListDialog: ComponentType<PickFromListProps>
  /** Small tools in the header of every page that has room for them. */
  headerTools: readonly Screen<object>[]
  /** The first page after signing in. */
  startPath: string
  /** The path of a record's page; undefined if there is none. */
  recordPath: (entity: EntityType, id: number | string) => string | undefined
  /** Whether a path leads to an existing page. Menus hide all other entries. */
  hasScreen: (path: string) => boolean
}

const ScreensContext = createContext<Screens | undefined>(undefined)

export function ScreensProvider({ screens, children }: { screens: Screens; children: ReactNode }) {
  return <ScreensContext value={screens}>{children}</ScreensContext>
}

export const useScreens = () => useRequired(ScreensContext, 'useScreens must be used within a <ScreensProvider>')

/**
 * Draws the component again as soon as the code of a screen has loaded. React alone would wait for the rest of the page
 * and for at least 300 ms.
 */
export function useDrawnOnceLoaded(screen: Pick<Screen<object>, 'preload'> | undefined) {
  const [, drawNow] = useReducer((times: number) => times + 1, 0)
  // Called during the render, because the code may arrive before the effect runs.
  const coming = useMemo(() => screen?.preload?.(), [screen])
  useEffect(() => void coming?.then(drawNow), [coming])
}

/** The form of any entity. */
export function EntityMask(props: MaskProps) {
  const { masks, MaskPlaceholder } = useScreens()
  const Mask: Screen<MaskProps> = masks[props.entity] ?? MaskPlaceholder
  useDrawnOnceLoaded(Mask)
  useTypedAhead(props.id == null)
  return (
    <Suspense>
      <Mask {...props} />
    </Suspense>
  )
}

/** The preview of records, if the entity has one. */
export function EntityPreview(props: PreviewProps) {
  const Preview = useScreens().previews[props.entity]
  useDrawnOnceLoaded(Preview)
  return (
    Preview && (
      <Suspense>
        <Preview {...props} />
      </Suspense>
    )
  )
}
