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

/** The widgets that are there once and have no settings of their own, by their names in what people have arranged. */
export type StandingWidgets = Partial<Record<string, ComponentType<WidgetState>>>

interface Props {
  /** Those of other rooms. */
  widgets: StandingWidgets
}

/** The page to begin the day with, arranged as each person likes it. */
export function HomePage({ widgets }: Props) {
  useDocumentTitle(useT()('NAVIGATION.HOME'))
  useComingCode()
  const isWide = useIsScreenFrom('sm')
  // On the first visit with a browser, what somebody has arranged elsewhere is still on its way.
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

/** By itself, as it arrives when the widgets are there: they need not be drawn again for it. */
function Picture() {
  const { activeBackground } = useCustomBackgroundsContext()
  return activeBackground && <BackgroundImage src={activeBackground.url} blend="auto" className={css.picture} />
}

/** What a phone shows, whatever was arranged on a larger screen. */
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
