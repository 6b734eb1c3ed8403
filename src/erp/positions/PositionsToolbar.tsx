/*
 * Offers what can be done with the selected positions and how the grid shows them. Actions and
 * lock come from the positions context, the table from its own context, and the selection from the
 * editor as a prop. Row size and side area are user settings, so a click here takes effect in the
 * editor through the shared setting, not through a callback. Only the state of open menus and
 * dialogs is kept locally.
 */
import MenuItem from '@mui/material/MenuItem'
import { PanelRight } from 'lucide-react'
import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { useTable } from '../../tables/grid/useTable.tsx'
import { ColumnsPopover } from '../../tables/view/ColumnsPopover.tsx'
import { TableSettingsOverlay } from '../../tables/view/TableSettingsOverlay.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ColumnsButton, RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { Menu } from '../../ui/layers/Menu.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { useReadOnlyReason } from '../document/DocumentFrame.tsx'
import { useHas } from '../document/sections/useHas.ts'
import { AddPositionMenu } from './AddPositionMenu.tsx'
import { usePositionsContext } from './PositionsContext.ts'
import { PriceGroupChangeField } from './PriceGroupChangeField.tsx'
import type { Position } from './positionRows.ts'
import css from './positions.module.css'

/** The actions and view settings above the positions. */
export function PositionsToolbar({ selected }: { selected: readonly Position[] }) {
  const t = useT()
  const table = useTable()
  const has = useHas()
  const { actions, disabled } = usePositionsContext()
  const disableReason = useReadOnlyReason()
  // Holds the clicked button both as the place of the popover and as the sign that it is open;
  // null closes it.
  const [columnsAt, setColumnsAt] = useState<HTMLElement | null>(null)
  const [hasSettings, setSettings] = useState(false)
  const hasArea = useSetting(SettingsCatalogue.showListPreview({ entityType: 'position' }))
  // The area shows one position, so it is closed while none is selected.
  const isAreaOpen = hasArea.value && selected.length === 1
  // The button follows what is visible, not the setting alone. If the setting is on but no row is
  // selected, isAreaOpen is false, so a click selects the first row and stores true again, which
  // brings the area up. With three rows selected, the first row of the table replaces them. A
  // click on an open area stores false and leaves the selection as it is.
  const toggleArea = () => {
    // An empty table has no first row, and then just the setting changes.
    const [first] = table.rows
    if (!isAreaOpen && selected.length !== 1 && first) table.setSelectedRows([first.id])
    void hasArea.set(!isAreaOpen)
  }
  return (
    <div className={css.toolbar} role="toolbar" data-fields="quiet">
      <AddPositionMenu />
      {selected.length > 0 && (
        <RemoveButton
          disabled={disabled}
          disableReason={disableReason}
          onClick={() => void actions.remove(selected.map(({ key }) => key))}
        />
      )}
      <span className={css.grow} />
      {has('priceGroup') && <PriceGroupChangeField />}
      <RowSizeSelect />
      <ColumnsButton quiet onClick={(event) => setColumnsAt(event.currentTarget)} />
      <ColumnsPopover
        type="columnsVisibility"
        anchorEl={columnsAt}
        onClose={() => setColumnsAt(null)}
        onResetColumns={table.resetColumns}
      />
      <IconButtonWithTooltip
        quiet
        icon={<SettingsIcon size={20} />}
        tooltip={t('COMMON.SETTINGS')}
        onClick={() => setSettings(true)}
      />
      <IconButtonWithTooltip
        quiet
        icon={<PanelRight size={20} />}
        tooltip={t('COMMON.POSITION')}
        aria-pressed={isAreaOpen}
        onClick={toggleArea}
      />
      {hasSettings && <TableSettingsOverlay settingsKey="ERP" entityType="position" close={() => setSettings(false)} />}
    </div>
  )
}

/**
 * The keys are the values stored in the setting, and their order is the order in the menu. A new
 * size needs an entry here to be shown and chosen.
 */
const sizes = { SINGLE: 'POSITIONS.ROW_SIZE.SINGLE', AUTO: 'POSITIONS.ROW_SIZE.AUTO' } as const

/** Chooses whether rows show their whole text. */
function RowSizeSelect() {
  const t = useT()
  const size = useSetting(SettingsCatalogue.erpRowSize())
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  // The element is kept in state so that the menu opens at the whole field, whichever part of the
  // button was clicked.
  const [box, setBox] = useState<HTMLElement | null>(null)
  return (
    <>
      <Tooltip title={t('POSITIONS.ROW_SIZE.TOOLTIP')} placement="top">
        <div ref={setBox} className={css.choice}>
          <PickerTargetButton
            fieldStyle="underline"
            label={t('COMMON.CELL_HEIGHT')}
            value={t(sizes[size.value])}
            onClick={() => setAnchor(box)}
          />
        </div>
      </Tooltip>
      <Menu open={!!anchor} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {Object.entries(sizes).map(([value, title]) => (
          <MenuItem
            key={value}
            className={css.size}
            selected={value === size.value}
            onClick={() => {
              setAnchor(null)
              // Object.entries types its keys as plain strings, so the cast restores the type that
              // the setting expects; it holds because the entries come from sizes.
              void size.set(value as keyof typeof sizes)
            }}
          >
            {t(title)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
