import { useMemo, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { InlineTable } from '../../masks/fields/InlineTable.tsx'
import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import type { Column, ListCard } from '../../tables/columns.ts'
import type { GridRow } from '../../tables/grid/types.ts'
import { ActionBar } from '../../tables/view/ActionBar.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { BankDetailsForm } from './BankDetailsForm.tsx'
import { withBankDetail } from './bankDetails.ts'

const MaskActionBar = withMaskLock(ActionBar)

export function BankDetailsSection() {
  const t = useT()
  return (
    <CollapsibleSection title={t('MASK.BANK_DETAILS')} defaultOpen>
      {useMask().isCreateMode ? <EntityNeedsSaveHint /> : <BankDetailsTable />}
    </CollapsibleSection>
  )
}

/** The accounts are saved with the form, so new ones have no id and are identified by their index. */
function BankDetailsTable() {
  const { entity, id, data } = useMask()
  const { value, onChange } = useMaskController({ name: 'bankDetailsList' }).field
  const list: FormValues[] = value ?? []
  const rows = useMemo(
    () =>
      (value ?? [])
        .map((entry: FormValues, place: number) => ({ ...entry, place }))
        .sort((a: FormValues, b: FormValues) => Number(!!b.isMainBank) - Number(!!a.isMainBank)),
    [value],
  )
  const [selected, setSelected] = useState<GridRow[]>([])
  const places = selected.map(({ original }) => original.place)
  const [edited, edit] = useState<{ entry: FormValues; place?: number }>()
  const editPlace = (place: number) => edit({ entry: list[place]!, place })
  return (
    <>
      <InlineTable
        columns={columns}
        card={card}
        data={rows}
        onSelectedRowsChange={setSelected}
        onRowDoubleClick={(_, { original }) => editPlace(original.place)}
        actions={
          <MaskActionBar
            add={() =>
              edit({
                entry: {
                  businessPartnerId: id,
                  businessPartnerType: ObjectTypeByEntity[entity!],
                  // Only the customer's first account becomes the main one automatically.
                  isMainBank: !list.length && !data?.bankDetailsList?.length,
                },
              })
            }
            edit={places.length === 1 ? () => editPlace(places[0]) : undefined}
            remove={places.length > 0 ? () => onChange(list.filter((_, place) => !places.includes(place))) : undefined}
          />
        }
      />
      <BankDetailsForm
        entry={edited?.entry}
        onClose={() => edit(undefined)}
        onSubmit={(entry) => {
          onChange(withBankDetail(list, entry, edited?.place))
          edit(undefined)
        }}
      />
    </>
  )
}

const card: ListCard = { title: 'name', second: ['iban'] }
const columns: Column[] = [
  { id: 'name', title: 'MASK.CREDIT_INSTITUTION', width: 220 },
  { id: 'accountOwner', title: 'MASK.ACCOUNT_OWNER', width: 200 },
  { id: 'iban', title: 'MASK.IBAN', width: 220 },
  { id: 'bic', title: 'MASK.BIC', width: 130 },
  { id: 'mandateReferenceNumber', title: 'MASK.MANDATE_REFERENCE_NUMBER', width: 170 },
  { id: 'mandateDate', title: 'MASK.MANDATE_DATE', width: 130, cell: 'Date' },
]
