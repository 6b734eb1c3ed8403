import type { TreeNode } from '../ui/lists/TreeView.tsx'

/**
 * What is chosen in a tree after its check boxes changed from one list of ids to another: with a branch everything
 * below it, and a branch itself only while all below it is.
 */
export function chooseInTree(tree: TreeNode[], before: string[], after: string[]): string[] {
  const chosen = new Set<string>()
  /** Answers whether the node is complete. */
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
