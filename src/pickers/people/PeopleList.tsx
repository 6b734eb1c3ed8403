import { Check } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { CloseIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import css from './people.module.css'
import { type ShownPerson, usePeopleChoice, useShownPeople } from './shownPeople.ts'

/** The chosen people. A click on some of them temporarily hides the others. */
export function PeopleList() {
  const t = useT()
  const people = useShownPeople(usePeopleChoice().userIds)
  const resources = people.filter(({ isResource }) => isResource)
  return (
    <ul className={css.people}>
      {people.map((person) => !person.isResource && <PersonRow key={person.id} person={person} />)}
      {resources.length > 0 && (
        <li>
          <TitledDivider title={t('COMMON.RESOURCES')} horizontalPadding />
        </li>
      )}
      {resources.map((person) => (
        <PersonRow key={person.id} person={person} />
      ))}
    </ul>
  )
}

function PersonRow({ person }: { person: ShownPerson }) {
  const t = useT()
  const { userIds, focusedUserIds, change, renderAvatar } = usePeopleChoice()
  const { id, label } = person
  const isFocused = focusedUserIds.includes(id)
  const others = focusedUserIds.filter((one) => one !== id)
  return (
    <li className={css.person} data-out={(focusedUserIds.length > 0 && !isFocused) || undefined}>
      <button
        type="button"
        aria-pressed={isFocused}
        onClick={() => change({ focusedUserIds: isFocused ? others : [...focusedUserIds, id] })}
      >
        <span className={css.avatar}>
          {renderAvatar(person)}
          {isFocused && <Check className={css.badge} size={14} strokeWidth={3} aria-hidden />}
        </span>
        <span className={css.name} title={label}>
          {label}
        </span>
      </button>
      <IconButtonWithTooltip
        quiet
        className={css.remove}
        icon={<CloseIcon size={16} />}
        tooltip={t('COMMON.REMOVE')}
        onClick={() => change({ userIds: userIds.filter((one) => one !== id), focusedUserIds: others })}
      />
    </li>
  )
}
