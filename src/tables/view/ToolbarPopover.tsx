import MenuItem from '@mui/material/MenuItem'
import { useT } from '../../i18n/texts.ts'
import { Radio } from '../../ui/fields/Checkbox.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import css from '../../ui/layers/menu.module.css'
import { ColumnsPopover } from './ColumnsPopover.tsx'
import type { LayoutState } from './tableLayout.ts'

const modes = { columns: 'columnsVisibility', group: 'columnsGrouping', sort: 'sortColumn' } as const
export type ToolbarPopoverType = keyof typeof modes | 'layout'

interface Props {
  type: ToolbarPopoverType
  /** Undefined if the list has no cards. */
  layout: LayoutState | undefined
  anchor?: HTMLElement
  onClose: () => void
  resetColumns?: () => void
}

/** The popovers of the toolbar: the choice of columns, groups, sort column or layout. */
export function ToolbarPopover({ type, layout, anchor = document.body, onClose, resetColumns }: Props) {
  if (type === 'layout') return layout && <LayoutMenu layout={layout} anchor={anchor} onClose={onClose} />
  return (
    <ColumnsPopover
      type={modes[type]}
      anchorEl={anchor}
      onClose={onClose}
      onResetColumns={type === 'columns' ? resetColumns : undefined}
      isRows={type === 'columns' && layout?.[0] === 'cards'}
    />
  )
}

interface LayoutMenuProps {
  layout: LayoutState
  anchor: HTMLElement
  onClose: () => void
}

function LayoutMenu({ layout: [layout, setLayout], anchor, onClose }: LayoutMenuProps) {
  const t = useT()
  return (
    <Menu open anchorEl={anchor} onClose={onClose}>
      {(['table', 'cards'] as const).map((choice) => (
        <MenuItem key={choice} className={css.entry} onClick={() => setLayout(choice)}>
          <Radio checked={layout === choice} readOnly tabIndex={-1} />
          {t(choice === 'table' ? 'COMMON.LAYOUT_MODE_TABLE' : 'COMMON.LAYOUT_MODE_CARDS')}
        </MenuItem>
      ))}
    </Menu>
  )
}
