import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { Absence } from '../../data/absences.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import type { FilterItem } from '../../ui/lists/SelectionFilterFooter.tsx'
import { useMultiSelection } from '../../ui/lists/useMultiSelection.ts'

const colors = { vacation: '#67b443', sickness: '#e14e2e', waiting: '#d9a931' }

/** All unapproved absences have the same colour. */
export const absenceColor = ({ isApproved, isSickness, simpleVacationKind }: Absence) => {
  if (!isApproved) return colors.waiting
  return isSickness ? colors.sickness : simpleVacationKind?.color || colors.vacation
}

/** Half-day absences fill half of the day: the upper left half for a morning. */
export function absenceFill(absence: Absence) {
  const color = absenceColor(absence)
  if (absence.slot === 'full-day') return color
  return `linear-gradient(${absence.slot === 'first-half' ? 135 : -45}deg, ${color} 50%, transparent 50%)`
}

/** Ordinary vacation and sickness have no id; the company's own kinds do. */
const kindOf = ({ isSickness, simpleVacationKind }: Absence) =>
  simpleVacationKind?.id ?? (isSickness ? 'sickness' : 'vacation')

export function useAbsenceKindFilter() {
  const t = useT()
  const { value: visible, set } = useSetting(SettingsCatalogue.vacationVisibleKinds())
  const { data, failed, refetch } = useDataProvider({
    operationName: 'GetVacationKind',
    entity: 'vacationKind',
    data: { id: null, name: null, color: null },
    once: true,
    // Without a notice: the calendar shows the error in place of the checkboxes, and a notice would cover it.
    background: true,
  })
  const items: FilterItem<number | string>[] = [
    { id: 'vacation', name: t('COMMON.VACATION_KIND_NULL_LABEL'), color: colors.vacation },
    { id: 'sickness', name: t('COMMON.SICKNESS'), color: colors.sickness },
    ...data,
  ]
  const selection = useMultiSelection({
    items,
    selectedItem: visible,
    onChange: (kinds) => void set([...kinds]),
  })
  return {
    choice: { items, selection, onTryAgain: failed ? () => void refetch() : undefined },
    isShown: (absence: Absence) => !visible.length || visible.includes(kindOf(absence)),
  }
}
