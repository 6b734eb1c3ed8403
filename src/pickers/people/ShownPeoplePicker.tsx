import { UserResourcePicker } from '../UserResourcePicker.tsx'
import { usePeopleChoice } from './shownPeople.ts'

/** Selects the people that the page shows. Each choice applies at once. */
export function ShownPeoplePicker() {
  const { userIds, change, hidesResources } = usePeopleChoice()
  return (
    <UserResourcePicker
      autoFocus
      hidesResources={hidesResources}
      value={userIds}
      onChange={(userIds) => change({ userIds })}
    />
  )
}
