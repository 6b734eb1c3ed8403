import { useT } from '../../i18n/texts.ts'
import people from '../../pickers/people/people.module.css'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { SelectionBoxes } from '../../ui/lists/SelectionFilterFooter.tsx'
import css from './AppointmentStateFilter.module.css'
import { useAppointmentStateFilter } from './appointmentStates.ts'

/** Selects the kinds of appointments that the calendar shows. */
export function AppointmentStateFilter() {
  const t = useT()
  const { isComing, ...choice } = useAppointmentStateFilter()
  // Shows nothing while loading: the filter is at the bottom of the side area, where each new line would move the others.
  if (isComing) return null
  return (
    <section className={css.kinds}>
      <h2 className={people.part}>
        {t('COMMON.APPOINTMENTTYPES')}
        <BaseActionButton
          title={t(choice.selection.isEverythingSelected ? 'COMMON.SELECT_NONE' : 'COMMON.SELECT_ALL')}
          onClick={choice.selection.toggleAll}
        />
      </h2>
      <SelectionBoxes {...choice} />
    </section>
  )
}
