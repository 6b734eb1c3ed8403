import MenuItem from '@mui/material/MenuItem'
import type { ReactNode } from 'react'
import { usePopoverState } from '../../lib/dom.ts'
import { Menu } from '../layers/Menu.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'
import { ChevronDownIcon } from '../look/icons.tsx'
import { BaseActionButton } from './BaseActionButton.tsx'

export interface MenuSelectOption<Id extends string> {
  id: Id
  name: string
  icon?: ReactNode
  /** Disables the option and explains why. */
  objection?: string
}

interface Props<Id extends string> {
  label: string
  value: Id
  options: readonly MenuSelectOption<Id>[]
  onChange: (id: Id) => void
}

/** A small button that shows the selected option and opens a menu with the others. */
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
        {options.map(({ id, name, icon, objection }) => {
          const item = (
            <MenuItem
              key={id}
              selected={id === value}
              disabled={!!objection}
              sx={{ gap: '0.75rem' }}
              onClick={() => {
                onClose()
                onChange(id)
              }}
            >
              {icon}
              {name}
            </MenuItem>
          )
          // The menu focuses its direct children, so an enabled option must not be wrapped in a tooltip.
          return objection ? (
            <Tooltip key={id} title={objection} activateForDisabled>
              {item}
            </Tooltip>
          ) : (
            item
          )
        })}
      </Menu>
    </>
  )
}
