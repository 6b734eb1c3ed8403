import { Plus } from 'lucide-react'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { PageBackButton } from '../../ui/PageBackButton.tsx'
import text from '../../ui/text.module.css'
import { useOpenForm } from '../../ui/useOpenForm.tsx'
import { Calendar } from './Calendar.tsx'
import css from './CalendarPage.module.css'
import { useCalendarAddress } from './calendarAddress.ts'
import { CalendarContext } from './calendarContext.ts'

/** The appointments of a whole team. */
export function CalendarPage() {
  const t = useT()
  useDocumentTitle(t('CALENDAR.TITLE'))
  const calendar = useCalendarAddress()
  const openForm = useOpenForm()
  return (
    <CalendarContext value={calendar}>
      <div className={css.page}>
        <header className={css.head}>
          <PageBackButton href="/more" />
          <h1 className={text.heading3}>{t('CALENDAR.TITLE')}</h1>
          <div className={css.actions}>
            <IconButtonWithTooltip
              icon={<Plus size={20} />}
              tooltip={t('CALENDER.CREATE.APPOINTMENT')}
              onClick={() => openForm({ entity: 'appointment' })}
            />
          </div>
        </header>
        <Calendar />
      </div>
    </CalendarContext>
  )
}
