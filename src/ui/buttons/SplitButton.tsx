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
  options: readonly Option[]
  /**
   * True: the button always runs the first option, and the menu lists the others. False: the button runs the option
   * that was chosen last.
   */
  firstIsTitle?: boolean
  onClick?: (option: Option, event: MouseEvent) => void
  disabled?: boolean
  /** The tooltip while the button is disabled. */
  disableReason?: string
  variant?: 'contained' | 'outlined'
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
  firstIsTitle = false,
  onClick,
  disabled,
  disableReason,
  variant = 'contained',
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
  const [chosen, setChosen] = useState(options[0]?.id)
  const selected = options.find(({ id }) => id === chosen) ?? options[0]
  if (!selected) return null

  const listed = firstIsTitle ? options.slice(1) : options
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
            variant={variant}
            disabled={disabled}
            aria-label={selected.name}
            onClick={(event) => choose(selected, event)}
            arrow={{ 'aria-haspopup': 'menu', 'aria-expanded': !!anchor, onClick: toggle }}
          >
            {renderItem(selected)}
          </ButtonWithArrow>
        </Tooltip>
      ) : (
        <IconButtonWithTooltip
          icon={mobileIcon ?? <ChevronDownIcon size={20} />}
          tooltip={selected.name}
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
                selected={!firstIsTitle && option === selected}
                onClick={(event) => {
                  if (!firstIsTitle) setChosen(option.id)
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
