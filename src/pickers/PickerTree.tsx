import type { ComponentProps, Ref } from 'react'
import { TreeView } from '../ui/lists/TreeView.tsx'
import css from './PickerTree.module.css'

interface Props extends ComponentProps<typeof TreeView> {
  ref?: Ref<HTMLDivElement>
}

export const PickerTree = ({ ref, ...tree }: Props) => (
  <div ref={ref} className={css.tree}>
    <TreeView {...tree} />
  </div>
)

/** Focuses the node that had the focus before, or else the chosen or first one. */
export const focusTree = (box: HTMLElement | null) =>
  box?.querySelector<HTMLElement>('[role="treeitem"][tabindex="0"]')?.focus()
