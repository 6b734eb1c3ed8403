import { useRef } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { SettingsCatalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import type { AnyRecord, DataFilter } from '../../../data/request.ts'
import { type TextKey, useT } from '../../../i18n/texts.ts'
import { useLatest } from '../../../lib/useLatest.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../../masks/fields/PickerField.tsx'
import { layoutClass, MaskGrid } from '../../../masks/frame/MaskGrid.tsx'
import { MaskBaseActionButton, MaskChip } from '../../../masks/frame/maskControls.ts'
import { ListPicker } from '../../../pickers/ListPicker.tsx'
import { PickerFooter } from '../../../pickers/PickerFooter.tsx'
import { PickerPopover } from '../../../pickers/PickerPopover.tsx'
import button from '../../../ui/buttons/button.module.css'
import { useDialogs } from '../../../ui/layers/dialogs.tsx'
import { InfoHint } from '../../../ui/layers/InfoHint.tsx'
import { ChipList } from '../../../ui/look/Chip.tsx'
import { CollapsibleSection } from '../../../ui/look/CollapsibleSection.tsx'
import { AddIcon } from '../../../ui/look/icons.tsx'
import text from '../../../ui/look/text.module.css'
import { useDraftContext } from '../../document/DraftContext.tsx'
import { linkedDocument } from '../invoiceFields.ts'
import css from './sections.module.css'

/** The linked orders and delivery notes, from which the bookings can be created. */
export function LinkPreDocumentsSection() {
  const t = useT()
  const askForBookings = useAskForBookings()
  return (
    <CollapsibleSection
      defaultOpen
      title={t('MASK.LINK_PRE_DOCUMENTS')}
      headerBar={<InfoHint text={t('MASK.LINK_PRE_DOCUMENTS_TOOLTIP')} size={16} className={css.info} />}
    >
      <MaskGrid>
        <LinkedDocuments name="order" label="COMMON.ORDERS" addLabel="MASK.ADD_ORDERS" onChanged={askForBookings} />
        <LinkedDocuments
          name="inboundDeliveryNote"
          label="INPUTS.INBOUND_DELIVERY_NOTES"
          addLabel="MASK.ADD_INBOUND_DELIVERY_NOTES"
          onChanged={askForBookings}
        />
      </MaskGrid>
    </CollapsibleSection>
  )
}

function useAskForBookings() {
  const t = useT()
  const { confirm } = useDialogs()
  const { getValues } = useFormContext()
  const { draft } = useDraftContext()
  return async () => {
    const isSure = await confirm({
      title: t('ALERTS.OVERWRITE_BOOKINGS'),
      description: t('ALERTS.OVERWRITE_BOOKINGS_BODY'),
      confirmLabel: t('INPUTS.YES'),
      cancelLabel: t('INPUTS.NO'),
    })
    if (!isSure || !draft) return
    const [orders, deliveryNotes] = getValues(['order', 'inboundDeliveryNote']).map(idsOf)
    draft.change({
      kind: 'rebuild',
      rows: draft.rows.map(({ key }) => key),
      orders: orders!,
      deliveryNotes: deliveryNotes!,
    })
  }
}

const idsOf = (documents: AnyRecord[] | null | undefined): number[] => (documents ?? []).map(({ id }) => id)
const isSameChoice = (one: readonly number[], other: readonly number[]) =>
  one.length === other.length && one.every((id) => other.includes(id))

interface Props {
  name: 'order' | 'inboundDeliveryNote'
  label: TextKey
  addLabel: TextKey
  onChanged: () => void
}

function LinkedDocuments({ name, label, addLabel, onChanged }: Props) {
  const t = useT()
  const { value, onChange } = useMaskController({ name }).field
  const documents: AnyRecord[] = value ?? []
  // The user can tick several documents, so `onChanged` is only called when the picker closes.
  const atOpening = useRef<number[]>(undefined)
  const latest = useLatest(documents)
  const choose = (chosen: AnyRecord[]) => {
    onChange(chosen)
    if (!atOpening.current) onChanged()
  }
  const prefilter = usePrefilter()
  return (
    <PickerPopover
      width={400}
      onOpen={() => {
        atOpening.current = idsOf(documents)
      }}
      onClose={() => {
        const before = atOpening.current
        atOpening.current = undefined
        if (before && !isSameChoice(before, idsOf(latest.current))) onChanged()
      }}
      picker={
        <ListPicker
          multiple
          entity={name}
          data={linkedDocument}
          prefilter={prefilter}
          filterBy={['note', 'number']}
          sortBy="date"
          sortByDirection="DESCENDING"
          renderChipContent={nameOf}
          renderItemContent={({ number, note }) => (
            <span title={note}>
              <span className={text.muted}>{number} | </span>
              {note}
            </span>
          )}
          value={documents}
          onChange={choose}
        />
      }
      footer={
        <PickerFooter
          multiple
          hideAddButton
          entity={name}
          data={linkedDocument}
          prefilter={prefilter}
          onChange={(found: AnyRecord[]) => {
            const added = found.filter(({ id }) => !idsOf(documents).includes(id))
            if (added.length) choose([...documents, ...added])
          }}
        />
      }
    >
      {({ ref, onClick }) => (
        // This element stays when the button becomes a field, because the picker is anchored to it.
        <div ref={ref} className={layoutClass('wide')}>
          {documents.length ? (
            <MaskPickerTargetButton
              multiline
              name={name}
              label={t(label)}
              value={
                <ChipList>
                  {documents.map((document) => (
                    <MaskChip
                      key={document.id}
                      maxWidth={18}
                      label={nameOf(document)}
                      handleDelete={() => choose(documents.filter(({ id }) => id !== document.id))}
                    />
                  ))}
                </ChipList>
              }
              onClick={onClick}
            />
          ) : (
            <MaskBaseActionButton
              className={button.action}
              icon={<AddIcon size={20} />}
              title={t(addLabel)}
              // The fullscreen picker shows this name above its search.
              aria-label={t(addLabel)}
              onClick={onClick}
            />
          )}
        </div>
      )}
    </PickerPopover>
  )
}

const nameOf = ({ number, note }: AnyRecord) => [number, note].filter(Boolean).join(' | ')

/** Offers the supplier's documents and, depending on the user's setting, only open ones. */
function usePrefilter(): DataFilter {
  const supplierId = useWatch({ name: 'supplier', compute: (supplier) => supplier?.id })
  const onlyOpen = useSetting(SettingsCatalogue.inboundInvoiceShowOnlyOpenObjects()).value
  return [
    { 'businessPartnerContactCombined.businessPartner.data.id': { $in: [supplierId] } },
    { businessPartnerType: { $eq: 'LIEFERANT' } },
    ...(onlyOpen ? [{ isClosed: { $eq: false } }] : []),
  ]
}
