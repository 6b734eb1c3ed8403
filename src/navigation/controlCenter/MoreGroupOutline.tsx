/*
 * Lists the groups of a tab as toggle buttons, with an entry for all of them on top. It keeps no
 * state: the parent holds the selection and receives each change.
 */
import { useT } from '../../i18n/texts.ts'
import type { FoundGroup } from './moreEntries.ts'

interface Props {
  groups: readonly FoundGroup[]
  /** Undefined selects all groups. */
  selectedGroup: string | undefined
  onSelectedGroupChange: (name: string | undefined) => void
}

/** The groups of a tab with the number of search results in each. */
export function MoreGroupOutline({ groups, selectedGroup, onSelectedGroupChange }: Props) {
  const t = useT()
  // For the first entry `name` is undefined, which equals an empty selection and so marks it as
  // pressed. A count of 0 shows no number.
  const entry = (label: string, name: string | undefined, count: number) => (
    <button key={label} type="button" aria-pressed={selectedGroup === name} onClick={() => onSelectedGroupChange(name)}>
      {label}
      {count > 0 && <span>{count}</span>}
    </button>
  )
  return (
    <div role="group" aria-label={t('MORE.FILTER_TITLE')}>
      {entry(
        t('COMMON.ALL'),
        undefined,
        groups.reduce((sum, { matches }) => sum + matches, 0),
      )}
      <hr />
      {groups.map(({ name, matches }) => entry(name, name, matches))}
    </div>
  )
}
