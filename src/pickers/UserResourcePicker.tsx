import { type ReactNode, type RefObject, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { UserKind } from '../data/enums.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { sortedByName } from '../i18n/sorting.ts'
import { t, useT } from '../i18n/texts.ts'
import { isOfInputMethod } from '../lib/keys.ts'
import { useDebounced } from '../lib/useDebounced.ts'
import { type TreeHandle, type TreeNode, TreeView } from '../ui/lists/TreeView.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'
import { EntityPickerTab, EntityPickerTabBar } from './EntityPickerTabBar.tsx'
import { PickerSearchField } from './PickerSearchField.tsx'
import { chooseInTree } from './treeSelection.ts'
import css from './UserResourcePicker.module.css'
import { useSearches } from './useSearches.ts'

type Tab = 'employees' | 'departments' | 'resources'

interface Props {
  value: readonly number[]
  /** Called after every choice. */
  onChange: (userIds: number[]) => void
  autoFocus?: boolean
  /** Hides rooms and equipment. */
  hidesResources?: boolean
}

/** Picks the people whose calendars are shown, individually or by department, and rooms and equipment. */
export function UserResourcePicker({ value, onChange, autoFocus, hidesResources }: Props) {
  const t = useT()
  const searchField = useRef<HTMLInputElement>(null)
  const searches = useSearches(searchField)
  const { texts, setTexts, confirm } = searches
  const [tab, setTab] = useState<Tab>('employees')
  const tree = useRef<TreeHandle>(null)
  return (
    <div className={css.picker}>
      <PickerSearchField
        ref={searchField}
        value={texts.at(-1)!}
        onChange={(text) => setTexts(texts.with(-1, text))}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return tree.current?.onSearchKey(event)
          if (isOfInputMethod(event)) return
          event.preventDefault()
          confirm()
        }}
        autoFocus={autoFocus}
      />
      <EntityPickerTabBar value={tab} onChange={setTab}>
        <EntityPickerTab value="employees">{t('COMMON.EMPLOYEE_plural')}</EntityPickerTab>
        <EntityPickerTab value="departments">{t('MASK.DEPARTMENTS')}</EntityPickerTab>
        {!hidesResources && <EntityPickerTab value="resources">{t('COMMON.RESOURCES')}</EntityPickerTab>}
      </EntityPickerTabBar>
      <UserTree key={tab} treeView={tree} tab={tab} searches={searches} value={value} onChange={onChange} />
    </div>
  )
}

const kinds: Record<Tab, UserKind[]> = {
  employees: ['MITARBEITER', 'BENUTZER'],
  departments: ['MITARBEITER', 'BENUTZER'],
  resources: ['RESSOURCE'],
}

interface UserTreeProps extends Pick<Props, 'value' | 'onChange'> {
  tab: Tab
  searches: ReturnType<typeof useSearches>
  treeView: RefObject<TreeHandle | null>
}

function UserTree({ tab, searches, value, onChange, treeView }: UserTreeProps) {
  const { texts, setTexts, answer } = searches
  const wanted = texts[0]!
  const isConfirmed = texts.length > 1
  const search = useDebounced(wanted, 200)
  const { data, pending, failed, refetch } = useDataProvider({
    operationName: tab === 'employees' ? 'GetAllEmployees' : 'GetAllUsersWithDepartmentNames',
    entity: 'contactUnionWrapper',
    data: { id: null, contactKind: null, data: { user } },
    vars: { searchValue: `%${search.trim().replace(/\s+/g, '%')}%`, contactTypes: kinds[tab], maxRows: 9999 },
  })
  const tree = useMemo(() => {
    const found = data.flatMap(({ data }) => (data?.__typename === 'Benutzer' ? [data as FoundUser] : []))
    return tab === 'employees' ? userNodes(found, true) : departmentNodes(found, tab === 'departments')
  }, [data, tab])
  const isPending = pending || failed || wanted !== search
  const takeConfirmed = useEffectEvent(() => {
    treeView.current?.takeFound()
    if (!tree.length) setTexts([texts.filter(Boolean).join(', ')])
    else if (texts[1]) setTexts(texts.slice(1))
    else answer()
  })
  // An effect after the paint could overwrite a letter that is typed in between.
  useLayoutEffect(() => {
    if (isConfirmed && !isPending) takeConfirmed()
  })
  const [expanded, setExpanded] = useState<string[]>([])
  const chosen = value.map(String)
  const shown = chooseInTree(tree, chosen, chosen)
  return (
    <div className={css.tree} aria-busy={pending}>
      {failed && <FailedAlert onTryAgain={() => void refetch()} text={t('LISTS_PAGES.FAILED')} />}
      <TreeView
        ref={treeView}
        multiple
        search={wanted}
        pending={isPending}
        data={tree}
        // Search results must not be hidden in a closed department.
        expanded={search.trim() ? tree.map(({ id }) => id) : expanded}
        onNodeToggle={(_, open) => setExpanded(open)}
        selected={shown}
        onChange={(after) => {
          const listed = new Set(tree.flatMap(({ id, children }) => [id, ...(children ?? []).map((child) => child.id)]))
          const others = chosen.filter((id) => !listed.has(id))
          const users = chooseInTree(tree, shown, [after].flat()).filter((id) => !isDepartmentNodeId(id))
          onChange([...others, ...users].map(Number))
        }}
      />
    </div>
  )
}

const user = {
  id: null,
  displayName: null,
  lastName: null,
  firstName: null,
  eMail: null,
  userKind: null,
  loginName: null,
  departmentName: null,
} as const
interface FoundUser {
  id: number
  displayName: string | null
  loginName: string | null
  departmentName: string | null
}

const departmentNodeId = (name: string) => `Department:${name}`
const isDepartmentNodeId = (id: string) => id.startsWith('Department:')

const nameOf = ({ displayName, loginName }: FoundUser) => displayName || loginName || ''

const userNodes = (users: FoundUser[], hasAvatars: boolean): TreeNode[] =>
  sortedByName(users, nameOf).map((user) => ({
    id: String(user.id),
    label: hasAvatars ? withAvatar(user) : nameOf(user),
  }))

const withAvatar = (user: FoundUser): ReactNode => (
  <span className={css.user}>
    <UserAvatar userId={user.id} />
    <span className={css.name}>{nameOf(user)}</span>
  </span>
)

/** Groups users by department. Those without a department are at the end. */
function departmentNodes(users: FoundUser[], hasAvatars: boolean): TreeNode[] {
  const departmentOf = ({ departmentName }: FoundUser) => departmentName ?? ''
  return [...new Set(users.map(departmentOf))]
    .sort((one, other) => Number(!one) - Number(!other) || one.localeCompare(other))
    .map((name) => ({
      id: departmentNodeId(name),
      label: name || t('COMMON.NO_LABEL'),
      children: userNodes(
        users.filter((user) => departmentOf(user) === name),
        hasAvatars,
      ),
    }))
}
