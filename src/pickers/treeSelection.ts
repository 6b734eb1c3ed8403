import type { TreeNode } from '../ui/lists/TreeView.tsx'

/**
 * Returns the chosen ids after the checkboxes of a tree have changed from `before` to `after`. Choosing a branch
 * chooses everything below it. A branch is only chosen while everything below it is.
 */
export function chooseInTree(tree: TreeNode[], before: string[], after: string[]): string[] {
  const chosen = new Set<string>()
  /** Returns whether the node and everything below it is chosen. */
  const visit = (node: TreeNode, above?: 'in' | 'out'): boolean => {
    const [was, is] = [before.includes(node.id), after.includes(node.id)]
    const turned = above ?? (was === is ? undefined : is ? 'in' : 'out')
    const children = node.children?.map((child) => visit(child, turned)) ?? []
    const isComplete = children.length > 0 ? children.every(Boolean) : turned ? turned === 'in' : was
    if (isComplete) chosen.add(node.id)
    return isComplete
  }
  for (const node of tree) visit(node)
  return [...chosen]
}
