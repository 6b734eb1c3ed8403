import { type ComponentType, Suspense } from 'react'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useReplicationState } from '../core/replicationState.tsx'
import type { StandingWidget } from '../core/settings/catalogue.ts'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { BackgroundImage } from '../ui/look/BackgroundImage.tsx'
import { PageScroller } from '../ui/screens/keptPlaces.tsx'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { SharedFailure } from '../ui/waiting/FailedAlert.tsx'
import { FailureGroup } from '../ui/waiting/failures.tsx'
import { useComingCode } from '../ui/waiting/useComingCode.ts'
import type { WidgetState } from '../widgets/WidgetCard.tsx'
import { HomeGrid } from './HomeGrid.tsx'
import css from './HomePage.module.css'
import { OverviewWidget } from './overview/OverviewWidget.tsx'
import { RelevantWidget } from './relevant/RelevantWidget.tsx'
import { useCollapsedWidgets } from './useCollapsedWidgets.ts'

type StandingWidgets = Record<StandingWidget, ComponentType<WidgetState>>

interface Props {
  /** The widgets from other folders. */
  widgets: Omit<StandingWidgets, 'relevantWidget' | 'overviewWidget'>
}

export function HomePage({ widgets }: Props) {
  useDocumentTitle(useT()('NAVIGATION.HOME'))
  useComingCode()
  const isWide = useIsScreenFrom('sm')
  // On the first visit in a browser, the user's layout is still loading.
  const { isReady } = useReplicationState('settings')
  const all: StandingWidgets = { relevantWidget: RelevantWidget, overviewWidget: OverviewWidget, ...widgets }
  return (
    <PageScroller className={css.page}>
      <Picture />
      {isReady ? (
        <div className={css.content}>
          <FailureGroup>
            <SharedFailure />
            {isWide ? <HomeGrid standing={all} /> : <HomeColumn standing={all} />}
          </FailureGroup>
        </div>
      ) : (
        <ComingPart />
      )}
    </PageScroller>
  )
}

/** A separate component, so that the widgets are not redrawn when the picture arrives. */
function Picture() {
  const { activeBackground } = useCustomBackgroundsContext()
  return activeBackground && <BackgroundImage src={activeBackground.url} blend="auto" className={css.picture} />
}

/**
 * The widgets on a phone, independent of the layout on larger screens, and their names in the setting for collapsed
 * widgets.
 */
const column: Record<StandingWidget, string> = {
  timeTracker: '',
  relevantWidget: 'relevant',
  calendarWidget: 'calendar',
  overviewWidget: 'overview',
}

function HomeColumn({ standing }: { standing: StandingWidgets }) {
  const { isCollapsed, collapse } = useCollapsedWidgets()
  return (
    <div className={css.column}>
      {Object.entries(column).map(([type, key]) => {
        const Widget = standing[type as StandingWidget]
        return (
          <Suspense key={type} fallback={<div className={css.coming} />}>
            <Widget collapsed={isCollapsed(key)} onCollapsedChange={(isClosed) => collapse(key, isClosed)} />
          </Suspense>
        )
      })}
    </div>
  )
}
