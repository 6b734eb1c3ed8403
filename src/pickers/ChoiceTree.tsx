import { type TreeNode, TreeView } from '../ui/lists/TreeView.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'
import { chooseInTree } from './treeSelection.ts'

interface Props<Item> {
  tree: TreeNode[]
  /** The items that can be chosen. The tree can also contain other nodes as branches. */
  items: Item[]
  pending?: boolean
  /** Set if the items could not be loaded. */
  onTryAgain?: () => unknown
  value?: readonly Item[] | null
  onChange: (items: Item[]) => void
}

/** A tree with checkboxes. Choosing a branch chooses all items below it. */
export function ChoiceTree<Item extends { id: number }>({
  tree,
  items,
  pending,
  onTryAgain,
  value,
  onChange,
}: Props<Item>) {
  const ids = (value ?? []).map(({ id }) => String(id))
  const selected = chooseInTree(tree, ids, ids)
  if (pending) return onTryAgain ? <FailedAlert onTryAgain={onTryAgain} /> : <div aria-busy />
  return (
    <TreeView
      multiple
      data={tree}
      selected={selected}
      onChange={(after) => {
        const chosen = chooseInTree(tree, selected, [after].flat())
        // Chosen items that the tree does not offer are kept.
        const offered = new Set(items.map(({ id }) => String(id)))
        const others = (value ?? []).filter(({ id }) => !offered.has(String(id)))
        onChange([...others, ...items.filter(({ id }) => chosen.includes(String(id)))])
      }}
    />
  )
}
