import MenuItem from '@mui/material/MenuItem'
import { type ComponentProps, type MouseEvent, type ReactNode, useEffect, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { Menu } from '../layers/Menu.tsx'
import menu from '../layers/menu.module.css'
import { Tooltip } from '../layers/Tooltip.tsx'
import { ChevronDownIcon } from '../look/icons.tsx'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'
import css from './SplitButton.module.css'

interface SplitButtonOption {
  id: string
  name: string
  icon?: ReactNode
  /** The heading of its section in the menu. */
  group?: string
  onClick?: () => void
}

interface Props<Option extends SplitButtonOption> {
  /** The button runs the first one, and the menu lists the others. */
  options: readonly Option[]
  onClick?: (option: Option, event: MouseEvent) => void
  disabled?: boolean
  /** The tooltip while the button is disabled. */
  disableReason?: string
  /** On small screens this icon opens the menu and replaces the button. */
  mobileIcon?: ReactNode
  renderItem?: (option: Option) => ReactNode
}

interface ButtonWithArrowProps extends Omit<ComponentProps<'fieldset'>, 'onClick'> {
  variant?: 'contained' | 'outlined'
  onClick: (event: MouseEvent<HTMLButtonElement>) => void
  arrow: ComponentProps<'button'>
}

/** The frame of a split button, for callers that open something else than a menu. */
export function ButtonWithArrow({ variant = 'contained', onClick, arrow, children, ...frame }: ButtonWithArrowProps) {
  const t = useT()
  return (
    <fieldset className={css.split} data-variant={variant} {...frame}>
      <button type="button" onClick={onClick}>
        {children}
      </button>
      <button type="button" aria-label={t('MASK.OPTIONS')} {...arrow}>
        <ChevronDownIcon size={16} />
      </button>
    </fieldset>
  )
}

/** A button with further options in a menu. */
export function SplitButton<Option extends SplitButtonOption>({
  options,
  onClick,
  disabled,
  disableReason,
  mobileIcon,
  renderItem = ({ name }) => name,
}: Props<Option>) {
  const isWide = useIsScreenFrom('md')
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  useEffect(() => {
    // Returns the focus to the button, unless the chosen option has moved it elsewhere.
    if (!anchor) return
    return () => {
      const focused = document.activeElement
      if (focused === document.body || focused?.closest('[role=menu]')) anchor.focus()
    }
  }, [anchor])
  const [first, ...listed] = options
  if (!first) return null

  const groups = [...new Set(listed.map(({ group }) => group))]
  const choose = (option: Option, event: MouseEvent) => {
    option.onClick?.()
    onClick?.(option, event)
  }
  const toggle = (event: MouseEvent<HTMLElement>) => setAnchor(anchor ? null : event.currentTarget)
  return (
    <>
      {isWide ? (
        <Tooltip title={disabled && disableReason} activateForDisabled={disabled && !!disableReason}>
          <ButtonWithArrow
            variant="outlined"
            disabled={disabled}
            aria-label={first.name}
            onClick={(event) => choose(first, event)}
            arrow={{ 'aria-haspopup': 'menu', 'aria-expanded': !!anchor, onClick: toggle }}
          >
            {renderItem(first)}
          </ButtonWithArrow>
        </Tooltip>
      ) : (
        <IconButtonWithTooltip
          icon={mobileIcon ?? <ChevronDownIcon size={20} />}
          tooltip={first.name}
          disabled={disabled}
          disableReason={disableReason}
          size="large"
          dataTestId="more-icon-button"
          aria-haspopup="menu"
          aria-expanded={!!anchor}
          onClick={toggle}
        />
      )}
      <Menu open={!!anchor} anchorEl={anchor} onClose={() => setAnchor(null)} disableRestoreFocus>
        {groups.flatMap((group) => [
          group && <TitledDivider key={group} className={css.group} title={group} />,
          ...listed
            .filter((option) => option.group === group)
            .map((option) => (
              <MenuItem
                key={option.id}
                className={menu.entry}
                onClick={(event) => {
                  setAnchor(null)
                  choose(option, event)
                }}
              >
                {renderItem(option)}
              </MenuItem>
            )),
        ])}
      </Menu>
    </>
  )
}
