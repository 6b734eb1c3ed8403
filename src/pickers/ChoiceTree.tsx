import { type TreeNode, TreeView } from '../ui/lists/TreeView.tsx'
import { chooseInTree } from './treeSelection.ts'

interface Props<Item> {
  tree: TreeNode[]
  /** What can be chosen; the tree may hold branches besides. */
  items: Item[]
  /** Nothing is known yet. */
  pending?: boolean
  value?: readonly Item[] | null
  onChange: (items: Item[]) => void
}

/** Several things of a tree, by their check boxes; with a branch one chooses all below it. */
export function ChoiceTree<Item extends { id: number }>({ tree, items, pending, value, onChange }: Props<Item>) {
  const ids = (value ?? []).map(({ id }) => String(id))
  const selected = chooseInTree(tree, ids, ids)
  if (pending) return <div aria-busy />
  return (
    <TreeView
      multiple
      data={tree}
      selected={selected}
      onChange={(after) => {
        const chosen = chooseInTree(tree, selected, [after].flat())
        // What is not offered here stays chosen.
        const offered = new Set(items.map(({ id }) => String(id)))
        const others = (value ?? []).filter(({ id }) => !offered.has(String(id)))
        onChange([...others, ...items.filter(({ id }) => chosen.includes(String(id)))])
      }}
    />
  )
}
