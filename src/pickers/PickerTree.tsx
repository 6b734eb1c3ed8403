import { TreeView, type TreeViewProps } from '../ui/lists/TreeView.tsx'
import css from './PickerTree.module.css'

export const PickerTree = (tree: TreeViewProps) => (
  <div className={css.tree}>
    <TreeView {...tree} />
  </div>
)
