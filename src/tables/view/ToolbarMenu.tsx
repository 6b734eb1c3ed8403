import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import { EllipsisVertical, type LucideProps } from 'lucide-react'
import { type ComponentType, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { ButtonOrLink } from '../../ui/link.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import css from './menu.module.css'

export interface MenuEntry {
  label: string
  Icon: ComponentType<LucideProps>
  /** Gets the menu's button, at which a popover can open. */
  onClick?: (button: HTMLElement) => void
  href?: string
  disabled?: boolean
}

/** The button with the three dots and the entries behind it, in sections. */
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
          ...entries.map(({ label, Icon, onClick, href, disabled }) => (
            <MenuItem
              key={label}
              className={css.entry}
              {...(href && { component: ButtonOrLink, href })}
              disabled={disabled}
              onClick={() => {
                setAnchor(null)
                onClick?.(anchor!)
              }}
            >
              <Icon size={20} color="currentColor" />
              {label}
            </MenuItem>
          )),
        ])}
      </Menu>
    </>
  )
}
