import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useEffect, useMemo, useRef, useState } from 'react'
import { useAskAgain } from '../data/events.tsx'
import { useT } from '../i18n/texts.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import type { TreeHandle, TreeNode } from '../ui/lists/TreeView.tsx'
import { ArrowBackIcon } from '../ui/look/icons.tsx'
import { ChoiceTree } from './ChoiceTree.tsx'
import css from './GroupPicker.module.css'
import { PickerTree } from './PickerTree.tsx'
import { useTypedNode } from './useTypedNode.ts'

export interface GroupRecord {
  id: number
  name: string
  parentId: number | null
  index: number | null
}

const rootFields = {
  customerGroup: 'getKundenGruppen',
  supplierGroup: 'getLieferantenGruppen',
  projectGroup: 'getProjektGruppen',
  articleGroup: 'getArtikelGruppen',
  salesOpportunityGroup: 'getSalesOpportunityGroups',
}
export type GroupEntity = keyof typeof rootFields

const queries = Object.fromEntries(
  Object.entries(rootFields).map(([entity, field]) => [
    entity,
    gql(`query GetGroups { groups: ${field} { id: code name parentId: parentCode index } }`),
  ]),
) as Record<GroupEntity, ReturnType<typeof gql>>

export function useGroupQuery(entity: GroupEntity, { skip = false } = {}) {
  const answer = useQuery<{ groups: GroupRecord[] }>(queries[entity], { skip, context: { background: true } })
  useAskAgain(answer)
  return answer
}

export const useGroups = (entity: GroupEntity) => useGroupQuery(entity).data?.groups

interface Props {
  entity: GroupEntity
  value?: GroupRecord | null
  onChange?: (group: GroupRecord | null) => void
  /** Set by the surrounding popover. */
  fullscreen?: boolean
  onClose?: () => void
}

/** Picks one group of a tree. Branches only open and close. The chosen group is visible from the start. */
export function GroupPicker({ entity, value, onChange, fullscreen, onClose }: Props) {
  const t = useT()
  const { data, error } = useGroupQuery(entity)
  const groups = data?.groups
  const tree = useMemo(() => branchesOf(groups ?? [], 0), [groups])
  const [expanded, setExpanded] = useState<string[]>()
  const treeView = useRef<TreeHandle>(null)
  const typing = useTypedNode({ isLoaded: !!groups, hasFailed: !!error })
  useEffect(() => {
    if (groups) treeView.current?.focus()
  }, [groups])
  return (
    <div className={css.picker} {...typing}>
      {fullscreen && (
        <div className={css.head}>
          <IconButtonWithTooltip
            quiet
            aria-label={t('LOGIN.MFA.BACK')}
            icon={<ArrowBackIcon size={20} />}
            onClick={onClose}
          />
          {t('COMMON.GROUP')}
        </div>
      )}
      {/* Receives the keys until the groups have arrived. */}
      {!groups && <div ref={focus} tabIndex={-1} aria-busy />}
      <PickerTree
        ref={treeView}
        aria-label={t('COMMON.GROUP')}
        data={tree}
        pending={!groups}
        selectable="leaf"
        selected={value ? String(value.id) : undefined}
        expanded={expanded ?? branchesAbove(groups ?? [], value?.id)}
        onNodeToggle={(_, next) => setExpanded(next)}
        onChange={(id) => onChange?.(groups?.find((group) => String(group.id) === id) ?? null)}
      />
    </div>
  )
}

const focus = (element: HTMLElement | null) => element?.focus()

interface MultipleProps {
  entity: GroupEntity
  value?: GroupRecord[] | null
  onChange: (groups: GroupRecord[]) => void
}

/** Picks several groups of a tree. Choosing a branch chooses all groups below it. */
export function GroupsPicker({ entity, value, onChange }: MultipleProps) {
  const { data, error, refetch } = useGroupQuery(entity)
  const groups = data?.groups
  const tree = useMemo(() => branchesOf(groups ?? [], 0), [groups])
  return (
    <ChoiceTree
      tree={tree}
      items={groups ?? []}
      pending={!groups}
      onTryAgain={error && refetch}
      value={value}
      onChange={onChange}
    />
  )
}

function branchesAbove(groups: GroupRecord[], id?: number | null): string[] {
  const parent = groups.find((group) => group.id === id)?.parentId
  return parent ? [...branchesAbove(groups, parent), String(parent)] : []
}

export function branchesOf(groups: GroupRecord[], parent: number): TreeNode[] {
  return groups
    .filter(({ parentId }) => parentId === parent)
    .sort((a, b) => (a.index ?? 0) - (b.index ?? 0))
    .map(({ id, name }) => {
      const children = branchesOf(groups, id)
      return { id: String(id), label: name, ...(children.length && { children }) }
    })
}
