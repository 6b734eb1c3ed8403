import MenuItem, { type MenuItemProps } from '@mui/material/MenuItem'
import { EllipsisVertical, type LucideProps } from 'lucide-react'
import { type ComponentType, type MouseEvent, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ButtonOrLink } from '../buttons/link.tsx'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { ContextMenuDismissTrigger } from './ContextMenu.tsx'
import { Menu } from './Menu.tsx'
import css from './menu.module.css'
import { Tooltip } from './Tooltip.tsx'

export interface MenuEntry {
  label: string
  Icon: ComponentType<LucideProps>
  onClick?: (event: MouseEvent<HTMLElement>) => void
  /** Opens a popover at the menu's button, because the entry itself disappears. */
  opensAt?: (button: HTMLElement) => void
  href?: string
  disabled?: boolean
  disableReason?: string
}

/** A button with three dots that opens a menu with sections. */
export function ToolbarMenu({ sections, size }: { sections: (MenuEntry | undefined)[][]; size?: 'large' }) {
  const t = useT()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const present = sections.map((entries) => entries.filter((entry) => entry !== undefined)).filter((all) => all.length)
  return (
    <>
      <IconButtonWithTooltip
        icon={<EllipsisVertical size={20} />}
        tooltip={t('MASK.OPTIONS')}
        size={size}
        aria-haspopup="menu"
        aria-expanded={!!anchor}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <Menu anchorEl={anchor} open={!!anchor} onClose={() => setAnchor(null)}>
        {present.flatMap((entries, section) => [
          section > 0 && <TitledDivider key={section} className={css.divider} />,
          ...entries.map((entry) => (
            <MenuEntryItem
              key={entry.label}
              entry={entry}
              onChoose={() => {
                setAnchor(null)
                entry.opensAt?.(anchor!)
              }}
            />
          )),
        ])}
      </Menu>
    </>
  )
}

interface EntryItemProps extends Pick<MenuItemProps, 'autoFocus' | 'tabIndex'> {
  entry: MenuEntry
  onChoose?: () => void
}

/** An entry of a menu. In a context menu, a click also closes the menu. */
export function MenuEntryItem({ entry, onChoose, ...item }: EntryItemProps) {
  const t = useT()
  const { label, Icon, onClick, href, disabled, disableReason } = entry
  const button = (
    <MenuItem
      {...item}
      className={`${ContextMenuDismissTrigger} ${css.entry}`}
      {...(href && { component: ButtonOrLink, href })}
      disabled={disabled}
      onClick={(event: MouseEvent<HTMLElement>) => {
        onChoose?.()
        onClick?.(event)
      }}
    >
      <Icon size={20} color="currentColor" />
      {label}
    </MenuItem>
  )
  if (!disabled) return button
  return (
    <Tooltip title={disableReason ?? t('RIGHTS.MISSING')} activateForDisabled>
      {button}
    </Tooltip>
  )
}
