/*
 * Shows the actions of a row in a menu at the given element. The menu is open whenever it is
 * rendered, so the parent closes it by no longer rendering it when `onClose` is called. Titles
 * serve as keys and must differ.
 */
import type { Action } from '../../ui/buttons/actions.ts'
import { Menu } from '../../ui/layers/Menu.tsx'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'

interface Props {
  anchor: HTMLElement
  actions: Action[]
  onClose: () => void
}

export const RowMenu = ({ anchor, actions, onClose }: Props) => (
  <Menu open anchorEl={anchor} onClose={onClose} disableRestoreFocus>
    {actions.map((action) => (
      <ActionMenuItem key={action.title} action={action} onChoose={onClose} />
    ))}
  </Menu>
)
