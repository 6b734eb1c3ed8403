import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useMemo } from 'react'
import { type TreeNode, TreeView } from '../ui/TreeView.tsx'
import { ChoiceTree } from './ChoiceTree.tsx'
import css from './GroupPicker.module.css'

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
}
export type GroupEntity = keyof typeof rootFields

const queries = Object.fromEntries(
  Object.entries(rootFields).map(([entity, field]) => [
    entity,
    gql(`query GetGroups { groups: ${field} { id: code name parentId: parentCode index } }`),
  ]),
) as Record<GroupEntity, ReturnType<typeof gql>>

export function useGroups(entity: GroupEntity, skip = false) {
  const { data } = useQuery<{ groups: GroupRecord[] }>(queries[entity], { skip })
  return data?.groups
}

interface Props {
  entity: GroupEntity
  value?: GroupRecord | null
  onChange?: (group: GroupRecord | null) => void
}

/** One group of a tree; branches only open and close. */
export function GroupPicker({ entity, value, onChange }: Props) {
  const groups = useGroups(entity) ?? []
  return (
    <div className={css.tree}>
      <TreeView
        data={branchesOf(groups, 0)}
        selectable="leaf"
        selected={value ? String(value.id) : undefined}
        onChange={(id) => onChange?.(groups.find((group) => String(group.id) === id) ?? null)}
      />
    </div>
  )
}

interface MultipleProps {
  entity: GroupEntity
  value?: GroupRecord[] | null
  onChange: (groups: GroupRecord[]) => void
}

/** Several groups of a tree; with a branch one chooses all groups below it. */
export function GroupsPicker({ entity, value, onChange }: MultipleProps) {
  const groups = useGroups(entity)
  const tree = useMemo(() => branchesOf(groups ?? [], 0), [groups])
  return <ChoiceTree tree={tree} items={groups ?? []} value={value} onChange={onChange} />
}

function branchesOf(groups: GroupRecord[], parent: number): TreeNode[] {
  return groups
    .filter(({ parentId }) => parentId === parent)
    .sort((a, b) => (a.index ?? 0) - (b.index ?? 0))
    .map(({ id, name }) => {
      const children = branchesOf(groups, id)
      return { id: String(id), label: name, ...(children.length && { children }) }
    })
}
