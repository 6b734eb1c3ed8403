import { useT } from '../../i18n/texts.ts'
import css from '../../pickers/people/people.module.css'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { useSavedViews } from './savedViews.ts'

export function CalendarViewList({ onChosen }: { onChosen?: () => void }) {
  const t = useT()
  const { views, active, select, remove } = useSavedViews()
  const confirmDelete = useConfirmDelete()
  return (
    <>
      <TitledDivider title={t('CALENDAR.VIEWS.SECTION_LABEL')} horizontalPadding />
      <ul className={css.views}>
        {views.map((view) => (
          <li key={view.id} className={css.view}>
            <button
              type="button"
              aria-current={view === active || undefined}
              onClick={() => {
                select(view)
                onChosen?.()
              }}
            >
              {view.name}
            </button>
            {!view.readOnly && (
              <RemoveButton
                quiet
                className={css.remove}
                onClick={async () => {
                  if (await confirmDelete()) void remove(view)
                }}
              />
            )}
          </li>
        ))}
      </ul>
    </>
  )
}
