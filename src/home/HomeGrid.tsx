import { type ComponentType, Suspense } from 'react'
import { useLocation } from 'react-router'
import type { GridLayoutItem, HomeWidget } from '../core/settings/catalogue.ts'
import { useT } from '../i18n/texts.ts'
import { useOpenOverlay } from '../ui/stack/openOverlay.tsx'
import { ComingLines } from '../ui/waiting/Coming.tsx'
import { Loadable, lazyImport } from '../ui/waiting/lazy.tsx'
import {
  canJoin,
  joined,
  shownPositions,
  useHomeWidgets,
  withoutGrouping,
  withoutHomeWidgets,
} from '../widgets/homeWidgets.ts'
import { joinedLayouts, onlyWidgets, recordsIn, withoutWidgets } from '../widgets/layouts.ts'
import { ResponsiveWidgetGrid } from '../widgets/ResponsiveWidgetGrid.tsx'
import type { WidgetState } from '../widgets/WidgetCard.tsx'
import { DividerWidget } from './DividerWidget.tsx'
import { EntityListWidget } from './EntityListWidget.tsx'
import { entityOf } from './entityWidgets.ts'
import { useCollapsedWidgets } from './useCollapsedWidgets.ts'
import { WidgetGroup } from './WidgetGroup.tsx'

const HomeWidgetSettings = Loadable(lazyImport(() => import('./HomeWidgetSettings.tsx'), 'HomeWidgetSettings'))

const own = ['widgetGroup', 'divider']

const bringIntoSight = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'center' })

interface Props {
  /** Widgets without settings that exist only once, by their type. */
  standing: Partial<Record<string, ComponentType<WidgetState>>>
}

/** The user's widgets in a grid. */
export function HomeGrid({ standing }: Props) {
  const t = useT()
  const { widgets, layouts, change } = useHomeWidgets()
  const { isCollapsed, collapse } = useCollapsedWidgets()
  const openOverlay = useOpenOverlay()
  /** The widget that was just created. The page scrolls to it. */
  const newest = useLocation().state?.widget
  const find = (id: string) => widgets.find((widget) => widget.id === id)
  // An unknown widget, for example from another version, keeps its place but is not drawn.
  const isKnown = (widget: HomeWidget) =>
    own.includes(widget.type) || Object.hasOwn(standing, widget.type) || !!entityOf(widget)
  const known = widgets.filter(isKnown).map(({ id }) => id)

  const draw = (widget: HomeWidget, { h }: GridLayoutItem) => {
    const { id, type } = widget
    const state = { collapsed: isCollapsed(id), onCollapsedChange: (isClosed: boolean) => collapse(id, isClosed) }
    const actions = {
      onEdit: () =>
        openOverlay({ width: 'small', view: <HomeWidgetSettings widgetId={id} analyticsEntryPoint="HomeWidget" /> }),
      onRemove: () => change(withoutHomeWidgets([id])),
    }
    const entity = entityOf(widget)
    if (entity)
      return <EntityListWidget widget={widget} entity={entity} maxRows={recordsIn(h)} {...state} {...actions} />
    if (type === 'divider') return <DividerWidget title={widget.title} {...actions} />
    if (type === 'widgetGroup')
      return (
        <WidgetGroup
          title={widget.title}
          widgets={(widget.subWidgetIds ?? []).flatMap((id) => find(id) ?? [])}
          onBreakUp={() => change(withoutGrouping(id))}
          {...actions}
        />
      )
    const Standing = standing[type]
    return Standing && <Standing {...state} />
  }
  return (
    <ResponsiveWidgetGrid
      layouts={onlyWidgets(shownPositions({ widgets, layouts }), known)}
      isCollapsed={isCollapsed}
      onArrange={(arranged) =>
        change(({ widgets, layouts }) => ({
          widgets,
          layouts: joinedLayouts(arranged, withoutWidgets(layouts, known)),
        }))
      }
      canJoin={(carried, target) => canJoin(find(carried), find(target))}
      onJoin={(carried, target) => change(joined(carried, target, t('COMMON.GROUP')))}
    >
      {(item) => {
        const widget = find(item.i)
        return (
          widget && (
            <>
              {item.i === newest && <i ref={bringIntoSight} />}
              <Suspense fallback={<ComingLines />}>{draw(widget, item)}</Suspense>
            </>
          )
        )
      }}
    </ResponsiveWidgetGrid>
  )
}
