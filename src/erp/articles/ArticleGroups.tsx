import { useMemo, useState } from 'react'
import { t, useT } from '../../i18n/texts.ts'
import { useDrag } from '../../lib/dragging.ts'
import { branchesOf, type GroupRecord, useGroups } from '../../pickers/GroupPicker.tsx'
import { DragItemType } from '../../tables/grid/dragItems.ts'
import { type TreeNode, TreeView } from '../../ui/lists/TreeView.tsx'
import { DragHandleIcon } from '../../ui/look/icons.tsx'
import css from './ArticleList.module.css'

interface Props {
  disabled: boolean
  /** Receives the group and all groups below it, or undefined for all articles. */
  onSelect: (groups: readonly number[] | undefined) => void
  onAddTitle: (name: string) => void
}

const ROOT = '0'

/** The tree of article groups, without its root. */
export function ArticleGroups({ disabled, onSelect, onAddTitle }: Props) {
  const t = useT()
  const groups = useGroups('articleGroup')
  const [selected, setSelected] = useState(ROOT)
  const tree = useMemo(() => treeOf(groups ?? []), [groups])
  const labelled = useMemo(() => {
    const label = ({ id, label: name, children }: TreeNode): TreeNode => ({
      id,
      label: <Group name={String(name)} disabled={disabled} onAddTitle={onAddTitle} />,
      children: children?.map(label),
    })
    return [label(tree)]
  }, [tree, disabled, onAddTitle])
  const [expanded, setExpanded] = useState([ROOT])
  return (
    <TreeView
      aria-label={t('COMMON.GROUP')}
      data={labelled}
      selected={selected}
      expanded={expanded}
      onNodeToggle={(_, next) => setExpanded(next)}
      onChange={(id) => {
        setSelected(id as string)
        onSelect(id === ROOT ? undefined : idsBelow(tree, id as string))
      }}
    />
  )
}

interface GroupProps {
  name: string
  disabled: boolean
  onAddTitle: (name: string) => void
}

function Group({ name, disabled, onAddTitle }: GroupProps) {
  const [, drag, preview] = useDrag(
    () => ({ type: DragItemType.TABLE_ROW, item: { __typename: 'Group', name }, canDrag: !disabled }),
    [name, disabled],
  )
  return (
    <span
      ref={(element) => void preview(element)}
      className={css.group}
      title={name}
      onDoubleClick={() => !disabled && onAddTitle(name)}
    >
      {name}
      {!disabled && (
        <span ref={(element) => void drag(element)} className={css.handle}>
          <DragHandleIcon />
        </span>
      )}
    </span>
  )
}

function treeOf(groups: GroupRecord[]): TreeNode {
  const root = groups.find(({ id }) => id === 0)
  const others = groups.filter((group) => group !== root)
  return { id: ROOT, label: root?.name ?? t('COMMON.ALL'), children: branchesOf(others, 0) }
}

const idsBelow = (node: TreeNode, wanted: string, isInside = false): number[] => {
  const counts = isInside || node.id === wanted
  return [
    ...(counts ? [Number(node.id)] : []),
    ...(node.children ?? []).flatMap((child) => idsBelow(child, wanted, counts)),
  ]
}
