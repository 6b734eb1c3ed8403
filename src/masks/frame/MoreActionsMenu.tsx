import MenuItem, { type MenuItemProps } from '@mui/material/MenuItem'
import { EllipsisVertical } from 'lucide-react'
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom, usePopoverState } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { type OverlayRequest, useOpenOverlay } from '../../ui/stack/openOverlay.tsx'

/** A menu for less frequent actions. A click on any entry closes it. */
export function MoreActionsMenu({ children }: { children: ReactNode }) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const { anchorEl, open, handleClick, onClose } = usePopoverState()
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        quiet={isWide}
        tooltip={t('COMMON.MORE_OPTIONS')}
        dataTestId="more-icon-button"
        aria-haspopup="menu"
        aria-expanded={open}
        icon={<EllipsisVertical size={20} strokeWidth={1.75} />}
        onClick={(event) => handleClick(event)}
      />
      <Menu
        open={open}
        anchorEl={anchorEl}
        onClose={onClose}
        onClick={onClose}
        slotProps={{ paper: { style: { minWidth: 160 } } }}
      >
        {children}
      </Menu>
    </>
  )
}

type SettingsProps = Pick<OverlayRequest, 'view' | 'width'> & Pick<MenuItemProps, 'autoFocus' | 'tabIndex'>

/** The menu entry that opens the settings of the form. */
export function SettingsMenuItem({ view, width, ...item }: SettingsProps) {
  const t = useT()
  const openOverlay = useOpenOverlay()
  return (
    <MenuItem {...item} onClick={() => openOverlay({ view, width })}>
      <SettingsIcon size={20} />
      {t('MASK.SETTINGS')}
    </MenuItem>
  )
}
