import { useLayoutEffect, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useToday } from '../../lib/useToday.ts'
import { MaskTab } from '../../masks/frame/MaskTab.tsx'
import { MaskTabContext } from '../../masks/frame/MaskTabContext.tsx'
import { MaskTabPanel } from '../../masks/frame/MaskTabPanel.tsx'
import { MaskTabs } from '../../masks/frame/MaskTabs.tsx'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import page from '../../ui/look/page.module.css'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { SharedFailure } from '../../ui/waiting/FailedAlert.tsx'
import { FailureGroup } from '../../ui/waiting/failures.tsx'
import { TimeCardStatistic } from '../card/TimeCardStatistic.tsx'
import { usePersonField } from '../PersonField.tsx'
import panel from '../panel.module.css'
import { ProjectTimeDayCalendar } from '../project/ProjectTimeDayCalendar.tsx'
import type { Person } from '../project/projectTimeFields.ts'
import { useOpenTimeEntry } from '../project/useOpenTimeEntry.ts'
import { type OnTemplateSelect, TimeTemplatePanel } from '../templates/TimeTemplatePanel.tsx'
import { WorkingTimePanel } from '../tracker/WorkingTimePanel.tsx'
import css from './TimeTrackingPage.module.css'

/** The page with two tabs: working time, and hours booked on customers and projects. */
export function TimeTrackingPage() {
  const t = useT()
  useDocumentTitle(t('NAVIGATION.TIMETRACKING'))
  const last = useSetting(SettingsCatalogue.timeTrackingTab())
  const { key } = useLocation()
  // The same page in another window keeps its own tab.
  const [shown, show] = useState({ tab: last.value, key })
  // Links to this page choose its tab, also while it is open.
  if (shown.key !== key) show({ tab: last.value, key })
  // On phones, both tabs scroll the same element.
  const area = useRef<HTMLDivElement>(null)
  const places = useRef<Partial<Record<typeof last.value, number>>>({})
  useLayoutEffect(() => {
    area.current!.scrollTop = places.current[shown.tab] ?? 0
  }, [shown.tab])
  const choose = (tab: typeof last.value) => {
    places.current[shown.tab] = area.current!.scrollTop
    show({ tab, key })
    void last.set(tab)
  }
  return (
    <MaskTabContext value={shown.tab} defaultValue="workingTime" onChange={(next) => choose(next as typeof last.value)}>
      <div ref={area} className={`${page.page} ${css.page}`}>
        <header className={css.head}>
          <PageBackButton href="/more" />
          <MaskTabs>
            <MaskTab value="workingTime" label={t('TIME_TRACKER.WORKING_TIME')} data-test-id="workingTimeTab" />
            <MaskTab value="projectTime" label={t('TIME_TRACKER.PROJECT_TIME')} data-test-id="projectTimeTab" />
          </MaskTabs>
        </header>
        <MaskTabPanel value="workingTime" className={css.body}>
          <div className={css.work}>
            <FailureGroup>
              <SharedFailure />
              <WorkingTimePanel />
              <div className={`${panel.panel} ${css.card}`}>
                <TimeCardStatistic />
              </div>
            </FailureGroup>
          </div>
        </MaskTabPanel>
        <MaskTabPanel value="projectTime" className={`${css.body} ${css.hours}`}>
          <ProjectTime />
        </MaskTabPanel>
      </div>
    </MaskTabContext>
  )
}

function ProjectTime() {
  const t = useT()
  const { benutzerCode = 0, displayName = '' } = useUser() ?? {}
  const [person, setPerson] = useState<Person>({ id: benutzerCode, displayName })
  const today = useToday()
  const [day = today, setDay] = useState<string>()
  const { settle, ...personField } = usePersonField({ person, onChange: setPerson })
  const openEntry = useOpenTimeEntry(person, settle)
  const isWide = useIsScreenFrom('md')
  const { value: hasTemplates, set: showTemplates } = useSetting(
    SettingsCatalogue.projectTimeTrackingDisplayTemplates(),
  )
  const openOverlay = useOpenOverlay()

  const fromTemplate: OnTemplateSelect = (presets, createdFrom) => openEntry({ presets, params: { createdFrom, day } })
  const openTemplates = () => {
    const overlay = openOverlay({
      view: (
        <TimeTemplatePanel
          onClose={() => overlay.close()}
          onTemplateSelect={(...template) => {
            overlay.close()
            fromTemplate(...template)
          }}
        />
      ),
      breadcrumbTitle: t('COMMON.TIMETRACKING.TEMPLATE_plural'),
    })
  }
  return (
    <>
      <ProjectTimeDayCalendar
        day={day}
        onDayChange={setDay}
        person={person}
        personField={personField}
        openEntry={openEntry}
        onOpenTemplates={isWide ? (hasTemplates ? undefined : () => void showTemplates(true)) : openTemplates}
      />
      {isWide && hasTemplates && (
        <TimeTemplatePanel onTemplateSelect={fromTemplate} onCollapse={() => void showTemplates(false)} />
      )}
    </>
  )
}
