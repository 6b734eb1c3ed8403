import { Square, SquareCheck } from 'lucide-react'
import { createContext, use, useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { type AccessGroup, useAccessGroups, useChangeAccess } from '../../data/accessGroups.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import type { CellProps, Column, TableRecord } from '../../tables/columns.ts'
import type { ListDefinition } from '../../tables/defineList.ts'
import type { TableInputs } from '../../tables/grid/types.ts'
import type { CustomAction } from '../../tables/view/types.ts'
import { Checkbox } from '../../ui/fields/Checkbox.tsx'
import { ConfirmDialog, useDialogs } from '../../ui/layers/dialogs.tsx'
import { AddIcon, EditIcon } from '../../ui/look/icons.tsx'
import type { ListProps } from '../../ui/screens/screens.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { Banderole } from '../../ui/waiting/Banderole.tsx'
import { EntityList } from '../EntityList.tsx'
import { AccessGroupEditor } from './AccessGroupEditor.tsx'
import { list } from './projects.tsx'

interface Access {
  groups: readonly AccessGroup[]
  /** The group that the toolbar's actions apply to. */
  chosen: AccessGroup | undefined
  /** Chooses the group and opens its editor. Without a group a new one is created. */
  edit: (group?: AccessGroup) => void
}
const AccessContext = createContext<Access>({ groups: [], chosen: undefined, edit: () => {} })

/** The projects with a column for each user group, which shows or hides a project for the group. */
export function ProjectAccessList(props: ListProps) {
  const t = useT()
  const { groups, isLoaded } = useAccessGroups()
  const [chosenId, choose] = useState<number>()
  const [isDeclined, decline] = useState(false)
  const openOverlay = useOpenOverlay()
  const hint = useSetting(SettingsCatalogue.showProjectAccessGroupRightQuestion())
  const access = useMemo(
    (): Access => ({
      groups,
      chosen: groups.find(({ id }) => id === chosenId),
      edit(group) {
        if (group) choose(group.id)
        const overlay = openOverlay({
          view: <AccessGroupEditor id={group?.id} onDeleted={() => overlay.close()} />,
          title: t('COMMON.RIGHTS_GROUP.TITLE'),
          width: 'small',
        })
      },
    }),
    [groups, chosenId, openOverlay, t],
  )
  return (
    <AccessContext value={access}>
      <EntityList list={accessList} {...props}>
        <Banderole
          visible={hint.value}
          text={t('COMMON.RIGHTS_GROUP.BANDEROLE')}
          onClose={() => void hint.set(false)}
        />
      </EntityList>
      <ConfirmDialog
        open={isLoaded && !groups.length && !isDeclined}
        title={t('COMMON.RIGHTS_GROUP.TITLE')}
        description={t('COMMON.RIGHTS_GROUP.NONE')}
        confirmLabel={t('ALERTS.BTN_OK')}
        cancelLabel={t('ALERTS.BTN_ABORT')}
        confirmFocused
        onCancel={() => decline(true)}
        onConfirm={() => {
          decline(true)
          access.edit()
        }}
      />
    </AccessContext>
  )
}

/** These columns stay visible beside the groups. */
const naming = ['number', 'name']

/** A sub-project has the access rights of its main project. */
const accessFields = { parentProject: { id: null, name: null }, projectAccessGroups: [{ id: null }] } as const

const accessList: ListDefinition = {
  ...list,
  card: undefined,
  columns: [
    ...naming.map((id): Column => ({ ...list.columns.find((column) => column.id === id)!, sticky: 'left' })),
    ...list.columns.filter(({ id }) => !naming.includes(id)).map((column): Column => ({ ...column, hidden: true })),
  ],
  fields: { ...list.fields, ...accessFields },
  viewOf: list,
  useColumns: useAccessColumns,
  useRows: useHeadProjects,
  useView: useAccessView,
}

function useAccessColumns(): readonly Column[] {
  const { groups, chosen, edit } = use(AccessContext)
  return useMemo(
    () =>
      groups.map((group) => ({
        id: `accessGroup ${group.id}`,
        title: group.name,
        accessor: ({ projectAccessGroups }) =>
          (projectAccessGroups as { id: number }[] | null)?.some(({ id }) => id === group.id) ?? false,
        cell: AccessCell,
        width: 140,
        alignment: 'center',
        groupable: false,
        inGroups: true,
        chosen: group === chosen,
        onTitleClick: () => edit(group),
      })),
    [groups, chosen, edit],
  )
}

/** The project of a row: its own record, or the main project of a group. */
const projectOf = (row: TableRecord): TableRecord | undefined => (row.isGrouped ? row.headProject : row)

function AccessCell({ value: isShown, row: { original }, column }: CellProps<boolean>) {
  const group = use(AccessContext).groups.find(({ id }) => column.id === `accessGroup ${id}`)
  const change = useChangeAccess()
  const [isSaving, setSaving] = useState(false)
  const t = useT()
  const project = projectOf(original)
  const head = project?.parentProject
  if (!group) return null
  const toggle = async () => {
    setSaving(true)
    await change(group, isShown ? { remove: [project!.id] } : { add: [project!.id] })
    setSaving(false)
  }
  return (
    <Checkbox
      aria-label={`${project?.name ?? ''}: ${group.name}`}
      checked={isShown}
      indeterminate={!project}
      disabled={!project || !!head || isSaving}
      title={head ? t('COMMON.RIGHTS_GROUP.PARENT_EXIST', { project: head.name }) : undefined}
      onClick={(event) => event.stopPropagation()}
      onChange={() => void toggle()}
    />
  )
}

function useAccessView() {
  return {
    actions: {
      add: undefined,
      edit: undefined,
      remove: undefined,
      clone: undefined,
      resetColumns: undefined,
      custom: { left: useGroupActions() },
    },
    areas: { right: undefined },
    onRowDoubleClick: () => true,
  }
}

/** Adds the main projects to groups of sub-projects, because the groups show their access rights. */
function useHeadProjects(rows: TableInputs['data']) {
  const ids = rows.flatMap((row) =>
    row?.isGrouped && row.meta.groupByID === 'parentProject.id' && row.meta.groupByVal ? [row.meta.groupByVal] : [],
  )
  const { data: heads } = useDataProvider(
    {
      live: true,
      entity: 'project',
      data: { id: null, name: null, ...accessFields },
      filter: [{ id: { $in: ids } }],
      skip: !ids.length,
    },
    ids.length,
  )
  return useMemo(() => {
    if (!heads.length) return rows
    const byId = new Map(heads.map((head) => [String(head?.id), head]))
    return rows.map((row) => {
      const headProject = row?.isGrouped && byId.get(String(row.meta.groupByVal))
      return headProject ? { ...row, headProject, projectAccessGroups: headProject.projectAccessGroups } : row
    })
  }, [rows, heads])
}

function useGroupActions(): CustomAction[] {
  const t = useT()
  const { confirm } = useDialogs()
  const { chosen, edit } = use(AccessContext)
  const change = useChangeAccess()
  const action = (
    actionKey: string,
    title: string,
    IconComponent: CustomAction['IconComponent'],
    onClick: () => void,
  ) => ({ actionKey, title, IconComponent, mode: 'always', onClick }) as const
  const create = action('addGroupRight', t('COMMON.RIGHTS_GROUP.NEW'), AddIcon, () => edit())
  if (!chosen) return [create]

  const forAll = async (title: string, description: string, projects: { setAll: true } | { unsetAll: true }) => {
    const [confirmLabel, cancelLabel] = [t('ALERTS.BTN_OK'), t('ALERTS.BTN_ABORT')]
    if (await confirm({ title, description, confirmLabel, cancelLabel })) await change(chosen, projects)
  }
  const [allow, disallow] = [t('COMMON.RIGHTS_GROUP.ALLOW_ALL_TITLE'), t('COMMON.RIGHTS_GROUP.DISALLOW_ALL_TITLE')]
  return [
    create,
    action('editGroupRight', t('COMMON.RIGHTS_GROUP.EDIT'), EditIcon, () => edit(chosen)),
    action(
      'allowAll',
      allow,
      SquareCheck,
      () => void forAll(`${allow}: ${chosen.name}`, t('COMMON.RIGHTS_GROUP.ALLOW_ALL'), { setAll: true }),
    ),
    action(
      'disallowAll',
      disallow,
      Square,
      () => void forAll(`${disallow}: ${chosen.name}`, t('COMMON.RIGHTS_GROUP.DISALLOW_ALL'), { unsetAll: true }),
    ),
  ]
}
