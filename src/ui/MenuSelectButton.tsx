import MenuItem from '@mui/material/MenuItem'
import type { ReactNode } from 'react'
import { usePopoverState } from '../lib/dom.ts'
import { BaseActionButton } from './BaseActionButton.tsx'
import { ChevronDownIcon } from './icons.tsx'
import { Menu } from './Menu.tsx'

export interface MenuSelectOption<Id extends string> {
  id: Id
  name: string
  icon?: ReactNode
  disabled?: boolean
}

interface Props<Id extends string> {
  label: string
  value: Id
  options: readonly MenuSelectOption<Id>[]
  onChange: (id: Id) => void
}

/** A small button that shows what is chosen, and a menu with the other choices. */
export function MenuSelectButton<Id extends string>({ label, value, options, onChange }: Props<Id>) {
  const menu = usePopoverState('bottom')
  const { anchorEl, open, onClose, anchorOrigin, transformOrigin } = menu
  return (
    <>
      <BaseActionButton
        color="text01"
        icon={options.find(({ id }) => id === value)?.icon}
        title={label}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={(event) => menu.handleClick(event)}
      >
        <ChevronDownIcon size={16} />
      </BaseActionButton>
      <Menu {...{ anchorEl, open, onClose, anchorOrigin, transformOrigin }}>
        {options.map(({ id, name, icon, disabled }) => (
          <MenuItem
            key={id}
            selected={id === value}
            disabled={disabled}
            sx={{ gap: '0.75rem' }}
            onClick={() => {
              onClose()
              onChange(id)
            }}
          >
            {icon}
            {name}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
