import type { ComponentProps, Ref } from 'react'
import { TreeView } from '../ui/lists/TreeView.tsx'
import css from './PickerTree.module.css'

interface Props extends ComponentProps<typeof TreeView> {
  ref?: Ref<HTMLDivElement>
}

/** A tree to choose from in a popover. */
export const PickerTree = ({ ref, ...tree }: Props) => (
  <div ref={ref} className={css.tree}>
    <TreeView {...tree} />
  </div>
)

/** Puts the keyboard on the node where it was, else on the chosen or the first one. */
export const focusTree = (box: HTMLElement | null) =>
  box?.querySelector<HTMLElement>('[role="treeitem"][tabindex="0"]')?.focus()
