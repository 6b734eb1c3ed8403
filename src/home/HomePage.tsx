import { type ComponentType, Suspense } from 'react'
import { useDocumentTitle } from '../core/pageTitle.ts'
import { useReplicationState } from '../core/replicationState.tsx'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { BackgroundImage } from '../ui/look/BackgroundImage.tsx'
import { CenteredLoader } from '../ui/waiting/CenteredLoader.tsx'
import { useComingCode } from '../ui/waiting/useComingCode.ts'
import type { WidgetState } from '../widgets/WidgetCard.tsx'
import { HomeGrid } from './HomeGrid.tsx'
import css from './HomePage.module.css'
import { OverviewWidget } from './overview/OverviewWidget.tsx'
import { RelevantWidget } from './relevant/RelevantWidget.tsx'
import { useCollapsedWidgets } from './useCollapsedWidgets.ts'

/** Widgets without settings that exist only once, by their names in the stored layout. */
export type StandingWidgets = Partial<Record<string, ComponentType<WidgetState>>>

interface Props {
  /** The widgets from other folders. */
  widgets: StandingWidgets
}

/** The home page with the user's widgets. */
export function HomePage({ widgets }: Props) {
  useDocumentTitle(useT()('NAVIGATION.HOME'))
  useComingCode()
  const isWide = useIsScreenFrom('sm')
  // On the first visit in a browser, the user's layout is still loading.
  const { isReady } = useReplicationState('settings')
  const all = { relevantWidget: RelevantWidget, overviewWidget: OverviewWidget, ...widgets }
  return (
    <div className={css.page}>
      <Picture />
      {isReady ? (
        <div className={css.content}>{isWide ? <HomeGrid standing={all} /> : <HomeColumn standing={all} />}</div>
      ) : (
        <CenteredLoader />
      )}
    </div>
  )
}

/** A separate component, so that the widgets are not redrawn when the picture arrives. */
function Picture() {
  const { activeBackground } = useCustomBackgroundsContext()
  return activeBackground && <BackgroundImage src={activeBackground.url} blend="auto" className={css.picture} />
}

/** The widgets on a phone, independent of the layout on larger screens. */
const column = { timeTracker: '', relevantWidget: 'relevant', calendarWidget: 'calendar', overviewWidget: 'overview' }

function HomeColumn({ standing }: { standing: StandingWidgets }) {
  const { isCollapsed, collapse } = useCollapsedWidgets()
  return (
    <div className={css.column}>
      {Object.entries(column).map(([type, key]) => {
        const Widget = standing[type]
        return (
          Widget && (
            <Suspense key={type} fallback={<div className={css.coming} />}>
              <Widget collapsed={isCollapsed(key)} onCollapsedChange={(isClosed) => collapse(key, isClosed)} />
            </Suspense>
          )
        )
      })}
    </div>
  )
}
