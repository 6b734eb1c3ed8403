import { useCallback } from 'react'
import { type GridLayouts, type HomeWidget, SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { positionOf, withoutWidgets, withWidgets } from './layouts.ts'

/** The widgets of a user's home page and their positions. */
export interface HomePageContent {
  widgets: HomeWidget[]
  layouts: Partial<GridLayouts>
}
type Change = (content: HomePageContent) => HomePageContent

/** The user's home page and a function to change it: `change(withoutHomeWidgets([id]))`. */
export function useHomeWidgets() {
  const { value, set } = useSetting(SettingsCatalogue.homeWidgetLayouts())
  const change = useCallback((how: Change) => void set(how(value)), [value, set])
  return { ...value, change }
}

/**
 * The positions of all widgets outside groups. A widget that is missing at one width has the same position as at
 * another. One without any position is below all others.
 */
export function shownPositions({ widgets, layouts }: HomePageContent) {
  const isMember = ({ id }: HomeWidget) => widgets.some(({ subWidgetIds }) => subWidgetIds?.includes(id))
  /** Other programs keep a group after the user has merged it into another one. */
  const isLeftOver = (group: HomeWidget) => {
    const others = widgets.filter((widget) => widget !== group).flatMap(({ subWidgetIds = [] }) => subWidgetIds)
    return !widgets.some(({ id }) => group.subWidgetIds?.includes(id) && !others.includes(id))
  }
  const placed = widgets.filter(({ id }) => positionOf(layouts, id))
  const unplaced = widgets.filter(
    (widget) =>
      !placed.includes(widget) &&
      !isMember(widget) &&
      !(isGroup(widget) && isLeftOver(widget)) &&
      // By default it is only in the header.
      widget.type !== 'timeTracker',
  )
  const idsOf = (list: HomeWidget[]) => list.map(({ id }) => id)
  const everywhere = withWidgets(layouts, idsOf(placed), (_width, _index, id) => positionOf(layouts, id)!)
  return withWidgets(everywhere, idsOf(unplaced))
}

export const newWidgetId = () => new Date().toISOString()

/** Adds a widget below all others. */
export const withHomeWidget =
  (widget: HomeWidget): Change =>
  ({ widgets, layouts }) => ({
    widgets: [...widgets, widget],
    layouts: withWidgets(layouts, [widget.id], () => ({ x: 1, w: 5 })),
  })

/** Removes widgets. A group is removed with its content. */
export const withoutHomeWidgets =
  (ids: readonly string[]): Change =>
  ({ widgets, layouts }) => {
    const gone = new Set([
      ...ids,
      ...widgets.flatMap(({ id, subWidgetIds = [] }) => (ids.includes(id) ? subWidgetIds : [])),
    ])
    return {
      widgets: widgets
        .filter(({ id }) => !gone.has(id))
        .map((widget) =>
          widget.subWidgetIds ? { ...widget, subWidgetIds: widget.subWidgetIds.filter((id) => !gone.has(id)) } : widget,
        ),
      layouts: withoutWidgets(layouts, [...gone]),
    }
  }

export const withTitle =
  (id: string, title: string): Change =>
  ({ widgets, layouts }) => ({
    widgets: widgets.map((widget) => (widget.id === id ? { ...widget, title } : widget)),
    layouts,
  })

const isGroup = (widget: HomeWidget | undefined) => widget?.type === 'widgetGroup'
const isList = (widget: HomeWidget | undefined) => widget?.type === 'entityWidget'

/** Lists can be dropped on lists and groups, groups only on groups. */
export const canJoin = (dragged: HomeWidget | undefined, target: HomeWidget | undefined) =>
  dragged?.id !== target?.id &&
  (isList(dragged) ? isList(target) || isGroup(target) : isGroup(dragged) && isGroup(target))

/** Drops one widget into another. */
export const joined =
  (draggedId: string, targetId: string, groupTitle: string): Change =>
  ({ widgets, layouts }) => {
    const find = (id: string) => widgets.find((widget) => widget.id === id)
    const [dragged, target] = [find(draggedId), find(targetId)]
    if (!dragged || !target || !canJoin(dragged, target)) return { widgets, layouts }
    const added = dragged.subWidgetIds ?? [dragged.id]
    if (isGroup(target))
      return {
        widgets: widgets
          .filter((widget) => widget !== dragged || isList(widget))
          .map((widget) =>
            widget === target ? { ...target, subWidgetIds: [...(target.subWidgetIds ?? []), ...added] } : widget,
          ),
        layouts: withoutWidgets(layouts, [dragged.id]),
      }
    const group: HomeWidget = {
      id: newWidgetId(),
      type: 'widgetGroup',
      title: groupTitle,
      subWidgetIds: [dragged.id, target.id],
    }
    return {
      widgets: [...widgets, group],
      layouts: withWidgets(withoutWidgets(layouts, [dragged.id, target.id]), [group.id]),
    }
  }

/** Removes a group but keeps its widgets. */
export const withoutGrouping =
  (groupId: string): Change =>
  ({ widgets, layouts }) => ({
    widgets: widgets.filter(({ id }) => id !== groupId),
    layouts: withWidgets(
      withoutWidgets(layouts, [groupId]),
      widgets.find(({ id }) => id === groupId)?.subWidgetIds ?? [],
    ),
  })
