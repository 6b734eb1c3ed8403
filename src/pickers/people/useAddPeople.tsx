import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { UserResourcePicker } from '../UserResourcePicker.tsx'
import css from './people.module.css'
import { usePeopleChoice } from './shownPeople.ts'

/** The dialog that adds people. Each choice applies at once. */
export function useAddPeople() {
  const t = useT()
  const { userIds, change, hidesResources } = usePeopleChoice()
  const [isAdding, setIsAdding] = useState(false)
  return {
    add: () => setIsAdding(true),
    dialog: (
      <BareDialog open={isAdding} aria-label={t('USER_PICKER.ADD_USER')} onClose={() => setIsAdding(false)}>
        <div className={css.picker}>
          <UserResourcePicker
            autoFocus
            hidesResources={hidesResources}
            value={userIds}
            onChange={(userIds) => change({ userIds })}
          />
        </div>
      </BareDialog>
    ),
  }
}
