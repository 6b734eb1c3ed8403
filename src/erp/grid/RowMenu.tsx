import { Menu } from '../../ui/layers/Menu.tsx'
import { type MenuEntry, MenuEntryItem } from '../../ui/layers/ToolbarMenu.tsx'

interface Props {
  anchor: HTMLElement
  entries: MenuEntry[]
  onClose: () => void
}

export const RowMenu = ({ anchor, entries, onClose }: Props) => (
  <Menu open anchorEl={anchor} onClose={onClose} disableRestoreFocus>
    {entries.map((entry) => (
      <MenuEntryItem key={entry.label} entry={entry} onChoose={onClose} />
    ))}
  </Menu>
)
