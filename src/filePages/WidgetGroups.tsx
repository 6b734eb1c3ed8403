/*
 * Turns the stored layout for the type of page into groups of widgets and draws them. A single
 * group stands alone without a heading, while several become collapsible sections. Within a group,
 * Widgets sorts the definitions by title and passes its draw function to a grid that the user can
 * arrange, or deals the cards to plain columns. Collapsed states and arrangements are kept in
 * settings, so the components read them from there and write changes back.
 */
import { type ReactNode, useCallback, useMemo, useState } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { useStoredLayouts } from '../core/storedLayouts.ts'
import { useDocumentClasses } from '../data/documentClasses.tsx'
import { findText, useLanguage } from '../i18n/texts.ts'
import { remToPx, useIsScreenFrom } from '../lib/dom.ts'
import { CollapsibleSection } from '../ui/look/CollapsibleSection.tsx'
import { useResizeObserver } from '../ui/look/useResizeObserver.ts'
import {
  type GridWidth,
  joinedLayouts,
  onlyWidgets,
  recordsIn,
  withoutWidgets,
  withWidgets,
} from '../widgets/layouts.ts'
import { ResponsiveWidgetGrid } from '../widgets/ResponsiveWidgetGrid.tsx'
import { FileCardWidget, fileWidgetTitle } from './FileCardWidget.tsx'
import { useFilePage } from './filePageContext.ts'
import { ownerTypes, type ShownWidgetGroup, type WidgetDefinition, widgetGroupsOf } from './layoutWidgets.ts'
import css from './WidgetGroups.module.css'

/** The widgets that the company has configured for this kind of page. */
export function useWidgetGroups() {
  const layoutType = ownerTypes[useFilePage().type]
  const classes = useDocumentClasses({ businessPartnerType: layoutType })
  // If several layouts have this type, the last one wins. Without a match the hook returns an
  // empty list.
  const layout = useStoredLayouts().findLast((layout) => layout.layoutType === layoutType)
  return useMemo(
    () =>
      layout
        ? widgetGroupsOf(
            layout,
            classes.map(({ name }) => name),
          )
        : [],
    [layout, classes],
  )
}

/** The records of the customer, supplier or project in groups of widgets. */
export function WidgetGroups() {
  const groups = useWidgetGroups()
  // Without groups, first is undefined and the map below renders nothing.
  const [first, ...others] = groups
  if (first && !others.length)
    return (
      <div className={css.single}>
        <Widgets group={first} />
      </div>
    )
  return groups.map((group) => <GroupSection key={group.id} group={group} />)
}

function GroupSection({ group }: { group: ShownWidgetGroup }) {
  // Called only so that the section renders again when the language changes, since findText is a
  // plain function and not a hook.
  useLanguage()
  const { type: fileType } = useFilePage()
  // Stored per type of page and group; the value from the layout is the default.
  const collapsed = useSetting(
    SettingsCatalogue.collapsedWidgetGroup({ fileType, id: group.id, defaultValue: group.collapsed }),
  )
  // A toggle is stored only if it contradicts the setting: opening (true) while collapsed is true
  // stores false, but a report that matches the setting writes nothing. The widgets of a collapsed
  // section are not mounted.
  return (
    <CollapsibleSection
      title={(group.i18nKey && findText(group.i18nKey)) || group.name}
      className={css.part}
      headerClassName={css.head}
      collapseContainerStyles={css.group}
      defaultOpen={!collapsed.value}
      onToggled={(isOpen) => isOpen === collapsed.value && void collapsed.set(!isOpen)}
    >
      {!collapsed.value && <Widgets group={group} />}
    </CollapsibleSection>
  )
}

/** The number of records in a widget with the default height. */
const ROWS = 4
/**
 * Widths in twelfths of the grid: 3 puts four widgets in a row, 12 only one.
 */
const columns: Record<GridWidth, number> = { lg: 3, md: 4, sm: 4, xs: 6, xxs: 12 }
/**
 * Places widgets from left to right and wraps at 12. At md, index 4 gives 16 % 12 = 4, the second
 * place in its row.
 */
const placeOf = (width: GridWidth, index: number) => ({ x: (index * columns[width]) % 12, w: columns[width] })

function Widgets({ group }: { group: ShownWidgetGroup }) {
  const language = useLanguage()
  const { type: fileType, viewMode } = useFilePage()
  const isWide = useIsScreenFrom('md')
  const collapsed = useSetting(SettingsCatalogue.collapsedWidgets({ fileType }))
  const flags = collapsed.value
  // Below md no card counts as collapsed, whatever is stored, and draw offers no way to collapse
  // one there.
  const isCollapsed = useCallback((id: string) => isWide && !!flags[id], [isWide, flags])
  // The language is a dependency because titles and their order change with it while the group
  // stays the same. Sorting a copy leaves the shared group untouched.
  const widgets = useMemo(
    () => group.widgets.toSorted((one, other) => fileWidgetTitle(one).localeCompare(fileWidgetTitle(other), language)),
    [group, language],
  )
  // The setting holds the flags of all widgets for this type of page in one object, so a change
  // must spread the others or they would be lost.
  const draw = (definition: WidgetDefinition, maxRows = ROWS) => (
    <FileCardWidget
      key={definition.id}
      definition={definition}
      maxRows={maxRows}
      batch={`widgets of ${group.id}`}
      collapsed={isCollapsed(definition.id)}
      onCollapsedChange={isWide ? (isClosed) => void collapsed.set({ ...flags, [definition.id]: isClosed }) : undefined}
    />
  )
  if (isWide && viewMode === 'individual')
    return (
      <ArrangedWidgets widgets={widgets} isCollapsed={isCollapsed}>
        {draw}
      </ArrangedWidgets>
    )
  // Collapsed cards move to the end, and both parts keep the order by title: A, B (collapsed), C
  // becomes A, C, B.
  const closed = widgets.filter(({ id }) => isCollapsed(id))
  return <Tiles>{[...widgets.filter(({ id }) => !isCollapsed(id)), ...closed].map((widget) => draw(widget))}</Tiles>
}

/** Deals the cards one by one to as many columns as fit, because they differ in height. */
function Tiles({ children }: { children: ReactNode[] }) {
  // Kept as state rather than a ref, so that the component renders again with the element and the
  // observer receives it.
  const [element, setElement] = useState<HTMLElement | null>(null)
  const [count, setCount] = useState(0)
  // Must keep its identity: React would detach and attach a new function after each render, and
  // each time it would set state again.
  const start = useCallback((tiles: HTMLElement | null) => {
    setElement(tiles)
    // The observer would only report after the first paint, and the next group would jump.
    if (tiles) setCount(columnsIn(tiles.clientWidth))
  }, [])
  useResizeObserver(element, ({ contentRect }) => setCount(columnsIn(contentRect.width)))
  // With two columns, cards 0, 2 and 4 go to the first and 1 and 3 to the second. Until the width
  // is measured the count is 0 and nothing is dealt.
  return (
    <div ref={start} className={css.tiles}>
      {Array.from({ length: count }, (_, column) => (
        <div key={column}>{children.filter((_, index) => index % count === column)}</div>
      ))}
    </div>
  )
}
/** In rem. */
const [COLUMN, GAP] = [21, 1]
/**
 * The last column needs no gap after it, hence the gap added to the width. At 16 pixels per rem,
 * 1040 pixels give 1056 / 352 = 3 columns and 1039 give 2. The minimum of 1 keeps the cards
 * visible in a narrower space.
 */
const columnsIn = (width: number) => Math.max(1, Math.floor((width + remToPx(GAP)) / remToPx(COLUMN + GAP)))

interface ArrangedProps {
  widgets: readonly WidgetDefinition[]
  isCollapsed: (id: string) => boolean
  children: (definition: WidgetDefinition, maxRows: number) => ReactNode
}

/** The index of the layouts for all pages and groups. The first entry belongs to another program. */
const SET = 1

function ArrangedWidgets({ widgets, isCollapsed, children }: ArrangedProps) {
  // One setting serves all pages and groups, so this group has to pick out its own widgets when
  // reading and put the others back when writing.
  const stored = useSetting(SettingsCatalogue.fileWidgetLayouts())
  const { layouts: sets } = stored.value
  const ids = useMemo(() => widgets.map(({ id }) => id), [widgets])
  const layouts = useMemo(() => withWidgets(onlyWidgets(sets[SET], ids), ids, placeOf), [sets, ids])
  // Entry 0 is written back as it was, or as an empty object if there is none, so that the layouts
  // here stay at their index. The new arrangement is joined with the layouts of widgets outside
  // this group, which would otherwise be lost.
  return (
    <ResponsiveWidgetGrid
      layouts={layouts}
      isCollapsed={isCollapsed}
      onArrange={(own) =>
        void stored.set({ layouts: [sets[0] ?? {}, joinedLayouts(own, withoutWidgets(sets[SET], ids))] })
      }
    >
      {({ i, h }) => {
        // A grid item without a definition draws nothing. The height of the item decides how many
        // records the card may show, in place of the default.
        const widget = widgets.find(({ id }) => id === i)
        return widget && children(widget, recordsIn(h))
      }}
    </ResponsiveWidgetGrid>
  )
}
