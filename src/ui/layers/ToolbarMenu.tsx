import MenuItem, { type MenuItemProps } from '@mui/material/MenuItem'
import { EllipsisVertical } from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { flushSync } from 'react-dom'
import { useT } from '../../i18n/texts.ts'
import type { Action } from '../buttons/actions.ts'
import { type IconButtonProps, IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ButtonOrLink } from '../buttons/link.tsx'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { ContextMenuDismissTrigger } from './ContextMenu.tsx'
import { Menu } from './Menu.tsx'
import css from './menu.module.css'
import { Tooltip } from './Tooltip.tsx'

export interface MenuAction extends Action {
  /** Opens a popover at the menu's button, because the entry itself disappears. */
  opensAt?: (button: HTMLElement) => void
}

interface MenuProps extends Pick<IconButtonProps, 'size' | 'quiet'> {
  sections: (MenuAction | undefined)[][]
}

/** A button with three dots that opens a menu with sections. */
export function ToolbarMenu({ sections, ...button }: MenuProps) {
  const t = useT()
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const present = sections
    .map((actions) => actions.filter((action) => action !== undefined))
    .filter((all) => all.length)
  return (
    <>
      <IconButtonWithTooltip
        icon={<EllipsisVertical size={20} />}
        tooltip={t('MASK.OPTIONS')}
        {...button}
        aria-haspopup="menu"
        aria-expanded={!!anchor}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <Menu anchorEl={anchor} open={!!anchor} onClose={() => setAnchor(null)}>
        {present.flatMap((actions, section) => [
          section > 0 && <TitledDivider key={section} className={css.divider} />,
          ...actions.map((action) => (
            <ActionMenuItem
              key={action.title}
              action={action}
              onChoose={() => {
                // The closed menu gives the focus back to its button. What the action opens must receive it afterwards.
                flushSync(() => setAnchor(null))
                action.opensAt?.(anchor!)
              }}
            />
          )),
        ])}
      </Menu>
    </>
  )
}

interface ItemProps extends Pick<MenuItemProps, 'autoFocus' | 'tabIndex'> {
  action: Action
  /** Stands after the title. */
  children?: ReactNode
  onChoose?: () => void
}

/** An action as the entry of a menu. In a context menu, a click also closes the menu. */
export function ActionMenuItem({ action, onChoose, children, ...item }: ItemProps) {
  const t = useT()
  const { title, IconComponent, onClick, href, disabled, disableReason } = action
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
      <IconComponent size={20} color="currentColor" />
      {title}
      {children}
    </MenuItem>
  )
  if (!disabled) return button
  return (
    <Tooltip title={disableReason ?? t('RIGHTS.MISSING')} activateForDisabled>
      {button}
    </Tooltip>
  )
}
