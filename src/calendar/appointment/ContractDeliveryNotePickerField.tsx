import type { Ref } from 'react'
import { useWatch } from 'react-hook-form'
import type { AnyRecord, DataFilter } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/binding.tsx'
import { layoutClass } from '../../masks/MaskGrid.tsx'
import { MaskPickerTargetButton } from '../../masks/PickerField.tsx'
import { EntityByTypeName } from '../../model/objectTypes.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import text from '../../ui/text.module.css'

/** The order or the delivery note that the appointment is about: an open one of the chosen company. */
export function ContractDeliveryNotePickerField() {
  const { id, type } = useWatch({
    compute: ({ businessPartnerId, businessPartnerType }) => ({ id: businessPartnerId, type: businessPartnerType }),
  })
  if (!id) return null
  return (
    <OpenDocumentField
      prefilter={[
        { 'businessPartnerContactCombined.businessPartner.id': { $eq: id } },
        // Customers and suppliers are numbered separately.
        { businessPartnerType: { $eq: type } },
        { isClosed: { $eq: 0 } },
      ]}
    />
  )
}

function OpenDocumentField({ prefilter }: { prefilter: DataFilter }) {
  const t = useT()
  const contract = useMaskController({ name: 'contract' }).field
  const deliveryNote = useMaskController({ name: 'deliveryNote' }).field
  const value: AnyRecord | null = contract.value ?? deliveryNote.value
  const choose = (document: AnyRecord | null) =>
    (isDeliveryNote(document ?? value) ? deliveryNote : contract).onChange(document)
  const label = value
    ? `${t(isDeliveryNote(value) ? 'COMMON.DELIVERYNOTE' : 'COMMON.CONTRACT')}\u00a0${numberOf(value)}`
    : t('COMMON.CONTRACT_DELIVERYNOTE')
  return (
    <PickerPopover picker={<ContractDeliveryNotePicker prefilter={prefilter} value={value} onChange={choose} />}>
      {({ ref, onClick }) => (
        <MaskPickerTargetButton
          ref={ref as Ref<HTMLDivElement>}
          className={layoutClass('wide')}
          name="contract"
          label={label}
          value={value && (value.note || numberOf(value))}
          error={contract.error ?? deliveryNote.error}
          onClick={onClick}
          onClear={() => choose(null)}
        />
      )}
    </PickerPopover>
  )
}

const isDeliveryNote = (document: AnyRecord | null) => EntityByTypeName[document?.__typename ?? ''] === 'deliveryNote'
/** Orders are known by the number that their customer got. */
const numberOf = ({ contractNumber, number }: AnyRecord) => contractNumber ?? number

function ContractDeliveryNotePicker({ prefilter, ...picker }: PickerProps) {
  const t = useT()
  const common = { prefilter, sortByDirection: 'DESCENDING' as const, renderItemContent: NumberAndNote }
  return (
    <ListPicker
      {...picker}
      getItemKey={({ __typename, id }) => `${__typename} ${id}`}
      getTabIndex={(document) => Number(isDeliveryNote(document))}
      tabs={[
        {
          ...common,
          entity: 'contract',
          label: t('COMMON.CONTRACT'),
          data: { id: null, number: null, note: null, contractNumber: null, contractDate: null },
          filterBy: ['note', 'contractNumber', 'number'],
          sortBy: 'contractDate',
        },
        {
          ...common,
          entity: 'deliveryNote',
          label: t('COMMON.DELIVERYNOTE'),
          data: { id: null, number: null, note: null, date: null },
          filterBy: ['note', 'number'],
          sortBy: 'date',
        },
      ]}
    />
  )
}

const NumberAndNote = (document: AnyRecord) => (
  <span title={`${numberOf(document)} ${document.note}`}>
    <span className={text.muted}>{numberOf(document)} | </span>
    {document.note}
  </span>
)
