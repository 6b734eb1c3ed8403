import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import css from './people.module.css'
import { ShownPeoplePicker } from './ShownPeoplePicker.tsx'

/** The dialog that adds people. */
export function useAddPeople() {
  const t = useT()
  const [isAdding, setIsAdding] = useState(false)
  return {
    add: () => setIsAdding(true),
    dialog: (
      <BareDialog open={isAdding} aria-label={t('USER_PICKER.ADD_USER')} onClose={() => setIsAdding(false)}>
        <div className={css.picker}>
          <ShownPeoplePicker />
        </div>
      </BareDialog>
    ),
  }
}
