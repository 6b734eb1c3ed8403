import MenuItem from '@mui/material/MenuItem'
import type { MouseEvent, ReactNode } from 'react'
import { useTenant, withTenantPath } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { ContextMenu, ContextMenuDismissTrigger } from '../../ui/ContextMenu.tsx'
import { DeleteIcon, EditIcon, OpenInNewIcon } from '../../ui/icons.tsx'
import { useScreens } from '../../ui/screens.tsx'
import { useTableStateBag } from '../grid/stateBag.tsx'
import type { GridRow } from '../grid/types.ts'
import { useTableEntity } from './contexts.tsx'
import css from './menu.module.css'
import type { TableActions } from './types.ts'
import { useDeleteRecords } from './useDeleteRecords.ts'

interface Props {
  actions: TableActions
  /** Draws the table; without a handler the browser's own menu shows. */
  children: (onRowContextMenu?: (event: MouseEvent, row: GridRow) => void) => ReactNode
}

/** The menu at a row. It works on the selection; a row outside it is selected first. */
export function TableContextMenu({ actions, children }: Props) {
  const instance = useTableStateBag()?.tableInstance
  if (!actions.edit && !actions.remove && !actions.openInNewTab) return children()
  return (
    <ContextMenu content={<Entries {...actions} />}>
      {({ onContextMenu }) =>
        children((event, row) => {
          if (!instance?.state.selectedRowIds[row.id]) instance?.setSelectedRows([row.id])
          onContextMenu(event)
        })
      }
    </ContextMenu>
  )
}

function Entries({ edit, remove, openInNewTab }: TableActions) {
  const t = useT()
  const records = useTableStateBag()?.tableInstance?.selectedFlatRows.map((row) => row.original) ?? []
  const only = records.length === 1 ? records[0]! : undefined
  const path = useRecordPath(only?.id, openInNewTab)
  const deleteRecords = useDeleteRecords()
  return (
    <>
      {only && path && (openInNewTab || (edit && !edit.disabled)) && (
        <MenuItem
          className={`${ContextMenuDismissTrigger} ${css.entry}`}
          onClick={() => window.open(path, '_blank', 'noopener')}
        >
          <OpenInNewIcon color="currentColor" size={20} />
          {t('MASK.OPEN_IN_NEW_TAB')}
        </MenuItem>
      )}
      {only && edit && (
        <MenuItem
          className={`${ContextMenuDismissTrigger} ${css.entry}`}
          disabled={edit.disabled}
          onClick={() => edit.handler(only.id)}
        >
          <EditIcon size={20} />
          {t('MASK.EDIT')}
        </MenuItem>
      )}
      {remove && records.length > 0 && (
        <MenuItem
          className={`${ContextMenuDismissTrigger} ${css.entry}`}
          disabled={remove.disabled}
          onClick={() =>
            void deleteRecords(
              remove,
              records.map(({ id }) => id),
            )
          }
        >
          <DeleteIcon size={20} />
          {t('MASK.REMOVE')}
        </MenuItem>
      )}
    </>
  )
}

/** The address of a record: the list's own, else the one where everybody finds it. */
function useRecordPath(id: number | string | undefined, openInNewTab: TableActions['openInNewTab']) {
  const entity = useTableEntity()
  const { recordPath } = useScreens()
  const { activeTenant } = useTenant()
  if (id === undefined) return undefined
  const path = openInNewTab ? openInNewTab.getPath(id) : entity && recordPath(entity, id)
  return path && withTenantPath(path, activeTenant)
}
