import { useState } from 'react'
import { usePermissions } from '../../data/permissions.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { InlineTable } from '../../masks/fields/InlineTable.tsx'
import { useMaskDeleteHandler } from '../../masks/frame/useMaskDeleteHandler.ts'
import { useMask } from '../../masks/mask.tsx'
import type { ListCard, TableRecord } from '../../tables/columns.ts'
import { createTable } from '../../tables/grid/table.ts'
import type { GridRow } from '../../tables/grid/types.ts'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import { useColumnLayoutSettings } from '../../tables/useColumnLayoutSettings.ts'
import { ActionBar } from '../../tables/view/ActionBar.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import type { Outsider } from '../../ui/call/useTelephoneNumbers.ts'
import { contactsOf, partnerOf } from '../contact/partner.ts'
import { contactColumns } from './contactColumns.tsx'
import { useOpenContact } from './useOpenContact.tsx'

/** The contacts of a customer or supplier. Changes are saved at once, independently of the form. */
export function ContactsTable() {
  const { entity, id, data: company } = useMask()
  const partner = partnerOf({ entity: entity!, id: id! })!
  const { data, pending } = useDataProvider(
    { live: true, entity: 'contact', data: fields, filter: contactsOf(partner) },
    WHOLE_LIST,
  )

  const may = usePermissions().untypedPermissions('contact', entity)
  const [selected, setSelected] = useState<GridRow[]>([])
  const [one] = selected.length === 1 ? selected : []
  const { open, hasAdded } = useOpenContact()
  const call = useCall()
  const remove = useMaskDeleteHandler(
    { entity: 'contact', id: one?.original.id },
    { objectType: partner.contactType, analyticsEntryPoint: `${entity}Mask`, onDeleted: () => setSelected([]) },
  )

  const { arrangement, onArrange } = useColumnLayoutSettings({ layout: 'table', entityType: 'contact' })
  const isPhone = !useIsScreenFrom('sm')
  const [table] = useState(() => createTable())
  const isSelecting = useTableValue(({ state }) => state.underPressSelect, table)
  return (
    <InlineTable
      table={table}
      columns={contactColumns}
      card={card}
      arrangement={arrangement}
      onArrange={onArrange}
      data={data}
      pending={pending}
      reordableColumns
      onSelectedRowsChange={setSelected}
      onRowClick={isPhone && !isSelecting ? (_, { original }) => void open(original.id) : undefined}
      onRowDoubleClick={(_, { original }) => void open(original.id)}
      prepareRowDisplayModifiers={strikeFormer}
      actions={
        <ActionBar
          add={{ onClick: () => void open(), disabled: !may.canEdit(), autoFocus: hasAdded }}
          edit={one && { onClick: () => void open(one.original.id), disabled: !may.canEdit() }}
          call={
            one && {
              onClick: () =>
                call({ partner: { ...partner, name: company?.name }, contact: one.original as Outsider['contact'] }),
            }
          }
          remove={one && { onClick: () => void remove(), disabled: !may.canDelete() }}
        />
      }
    />
  )
}

const fields = {
  id: null,
  displayName: null,
  salutation: { id: null, name: null },
  firstName: null,
  name: null,
  role: null,
  department: { id: null, name: null },
  eMail: null,
  mobileNumber: null,
  phoneNumber: null,
  layedOff: null,
} as const

const card: ListCard = {
  title: 'displayName',
  second: ['role', 'department.name'],
  content: 'eMail',
  extra: [{ id: 'displayName', title: 'COMMON.NAME' }],
}

const strikeFormer = ({ layedOff }: TableRecord) => ({ isStruckThrough: !!layedOff })
