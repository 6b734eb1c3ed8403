import MenuItem from '@mui/material/MenuItem'
import { useT } from '../../i18n/texts.ts'
import { Radio } from '../../ui/fields/Checkbox.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import css from '../../ui/layers/menu.module.css'
import { ColumnsPopover } from './ColumnsPopover.tsx'
import { useTableLayoutContext } from './tableLayout.tsx'

const modes = { columns: 'columnsVisibility', group: 'columnsGrouping', sort: 'sortColumn' } as const
export type ToolbarPopoverType = keyof typeof modes | 'layout'

interface Props {
  type: ToolbarPopoverType
  anchor?: HTMLElement
  onClose: () => void
  resetColumns?: () => void
}

/** What the toolbar's buttons open: the choice of columns, groups, sort column or layout. */
export function ToolbarPopover({ type, anchor = document.body, onClose, resetColumns }: Props) {
  const t = useT()
  const [layout] = useTableLayoutContext()
  if (type === 'layout') return <LayoutMenu anchor={anchor} onClose={onClose} />
  return (
    <ColumnsPopover
      type={modes[type]}
      anchorEl={anchor}
      onClose={onClose}
      onResetColumns={type === 'columns' ? resetColumns : undefined}
      title={type === 'columns' && layout === 'cards' ? t('MASK.ROWS') : undefined}
    />
  )
}

function LayoutMenu({ anchor, onClose }: { anchor: HTMLElement; onClose: () => void }) {
  const t = useT()
  const [layout, setLayout] = useTableLayoutContext()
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
