import { type ComponentType, createContext, type ReactNode, Suspense, useEffect, useMemo, useReducer } from 'react'
import type { AnyRequest, DataFilter } from '../../data/request.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { EntityType } from '../../model/index.ts'
import type { Conversion } from '../layers/ConvertPopover.tsx'

/** What every edit form takes. */
export interface MaskProps {
  entity: EntityType
  entityVariant?: string
  /** Absent, null or "new" creates a record; 0 is an existing one. */
  id?: number | string | null
  /** The record from which a new one is filled. */
  template?: { entity: EntityType; id: number | string } | null
  openTab?: string
  params?: Record<string, string>
  onAfterSave?: (record: Record<string, unknown>) => void
  analyticsEntryPoint?: string
}

export interface OpenMaskRequest {
  entity: EntityType
  id?: number | string | null
  template?: MaskProps['template']
  openTab?: string
  params?: Record<string, string>
}

/** How a form is opened from where one stands, and its address where it has one. */
export interface OnOpenMask {
  handler: (request: OpenMaskRequest) => void
  getHref?: (request: OpenMaskRequest) => string
}

/** What every preview takes: it shows records that are selected somewhere, several at once where they are alike. */
export interface PreviewProps {
  entity: EntityType
  ids: readonly (number | string)[]
  /** The records that may be asked for next: they are loaded ahead. */
  neighbours?: readonly (number | string)[]
  /** Where it stays, it cannot be closed. */
  onClose?: () => void
  /** Each absent where it cannot be done. */
  onEdit?: () => void
  onShare?: () => void
  convert?: Conversion
  /** Further buttons for its head. */
  actions?: ReactNode
  /** Whom of the shown company one wants to know more of. */
  person?: ChosenPerson
}

export interface ChosenPerson {
  id?: number
  choose: (id: number | undefined) => void
}

export interface ListProps {
  entityType: EntityType
  /** Holds whatever the user filters by. */
  prefilter?: DataFilter | null
  /** The list is the page itself: its filters and sort stand in the address. */
  isPage?: boolean
  /** Records are to be chosen. */
  choose?: 'one' | 'several'
  /** Stands above the list and knows its state. */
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

/** A screen that is loaded when it is first shown, or before that by `preload`, which answers nothing once it is there. */
type Screen<Props> = ComponentType<Props> & { preload?: () => Promise<void> | undefined }

/** An edit form. Once its code is there, it may say which record it is going to load. */
type MaskScreen = Screen<MaskProps> & {
  loaded?: () => { recordOf?: (props: MaskProps) => AnyRequest | undefined } | null
}

/** The screens that earlier rooms open without knowing them; the tables in app/ fill it. */
export interface Screens {
  masks: Partial<Record<EntityType, MaskScreen>>
  /** Says that an entity has no form yet. */
  MaskPlaceholder: ComponentType<MaskProps>
  lists: Partial<Record<EntityType, Screen<ListProps>>>
  /** What is shown of selected records, beside their list or elsewhere. */
  previews: Partial<Record<EntityType, Screen<PreviewProps>>>
  /** The list of an entity, to choose from. */
  PickFromListDialog: ComponentType<PickFromListProps>
  /** Small tools in the header of every page, where it has room for them. */
  headerTools: readonly Screen<object>[]
  /** Where a signed-in user begins. */
  startPath: string
  /** Where a record is shown; undefined when nothing shows it yet. */
  recordPath: (entity: EntityType, id: number | string) => string | undefined
  /** Whether a path leads to a finished page. Menus leave out every entry that does not. */
  hasScreen: (path: string) => boolean
}

const ScreensContext = createContext<Screens | undefined>(undefined)

export function ScreensProvider({ screens, children }: { screens: Screens; children: ReactNode }) {
  return <ScreensContext value={screens}>{children}</ScreensContext>
}

export const useScreens = () => useRequired(ScreensContext, 'useScreens must be used within a <ScreensProvider>')

/**
 * Draws again as soon as a screen's code is there. By itself React comes back to it only when all else is drawn, and
 * 300 ms after it began to wait.
 */
export function useDrawnOnceLoaded(screen: Pick<Screen<object>, 'preload'> | undefined) {
  const [, drawNow] = useReducer((times: number) => times + 1, 0)
  // Asked here, since it may arrive before the effect runs.
  const coming = useMemo(() => screen?.preload?.(), [screen])
  useEffect(() => void coming?.then(drawNow), [coming])
}

/** The form of any entity. */
export function EntityMask(props: MaskProps) {
  const { masks, MaskPlaceholder } = useScreens()
  const Mask: Screen<MaskProps> = masks[props.entity] ?? MaskPlaceholder
  useDrawnOnceLoaded(Mask)
  return (
    <Suspense>
      <Mask {...props} />
    </Suspense>
  )
}

/** Records of any entity, as far as it has a preview. */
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
