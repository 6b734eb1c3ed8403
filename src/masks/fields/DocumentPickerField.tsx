import type { AnyRecord, DataFilter } from '../../data/request.ts'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { EntityByTypeName } from '../../model/objectTypes.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import text from '../../ui/look/text.module.css'
import { type FieldLayout, layoutClass } from '../frame/MaskGrid.tsx'
import { useMaskController } from './binding.tsx'
import { MaskPickerTargetButton } from './PickerField.tsx'

/** One kind of document. `name` is the field that contains it. */
interface Kind {
  name: string
  entity: EntityType
  label: TextKey
  /** The field with the document number that users know. */
  number: string
  date: string
  /** Further fields to load of the chosen document. */
  data?: object
  /** Limits the documents of this kind, in addition to the common conditions. */
  prefilter?: DataFilter
  /** Limits the documents if a server filter cannot express the condition. */
  isOffered?: (document: AnyRecord) => boolean
}

interface Props {
  /** Only one of these fields can be filled. */
  kinds: readonly [Kind, Kind]
  /** The label while no document is chosen. */
  label: TextKey
  layout?: FieldLayout
  prefilter: DataFilter
}

/** Picks a document of either kind. Each kind has its own field, and only one of them is filled. */
export function DocumentPickerField({ kinds, label, layout, prefilter }: Props) {
  const t = useT()
  const [first, second] = kinds
  const fields = [
    useMaskController({ name: first.name }).field,
    useMaskController({ name: second.name }).field,
  ] as const
  const value: AnyRecord | null = fields[0].value ?? fields[1].value
  // Anything but the first kind counts as the second, because some type names have no entity.
  const indexOf = (document: AnyRecord | null) =>
    Number(!!document && EntityByTypeName[document.__typename] !== first.entity)
  const kind = kinds[indexOf(value)]!
  const choose = (document: AnyRecord | null) => fields[indexOf(document ?? value)]!.onChange(document)
  return (
    <PickerPopover
      picker={<DocumentPicker kinds={kinds} indexOf={indexOf} prefilter={prefilter} value={value} onChange={choose} />}
    >
      {({ ref, onClick }) => (
        <MaskPickerTargetButton
          ref={ref}
          className={layoutClass(layout)}
          name={first.name}
          label={t(value ? kind.label : label)}
          number={value?.[kind.number]}
          value={value && (value.note || value[kind.number])}
          error={fields[0].error ?? fields[1].error}
          onClick={onClick}
          onClear={() => choose(null)}
        />
      )}
    </PickerPopover>
  )
}

interface PickerKinds extends PickerProps, Pick<Props, 'kinds'> {
  indexOf: (document: AnyRecord | null) => number
}

function DocumentPicker({ kinds, indexOf, prefilter = [], ...picker }: PickerKinds) {
  const t = useT()
  return (
    <ListPicker
      {...picker}
      getItemKey={({ __typename, id }) => `${__typename} ${id}`}
      getTabIndex={indexOf}
      searchesAllTabs
      tabs={kinds.map(({ entity, label, number, date, data, prefilter: own = [], isOffered }) => ({
        entity,
        label: t(label),
        prefilter: [...prefilter, ...own],
        transformResponse: isOffered && ((loaded) => without(loaded, isOffered)),
        data: { id: null, number: null, note: null, [number]: null, [date]: null, ...data },
        filterBy: [...new Set(['note', number, 'number'])],
        sortBy: date,
        sortByDirection: 'DESCENDING',
        renderItemContent: (document) => (
          <span title={`${document[number]} ${document.note}`}>
            <span className={text.muted}>{document[number]} | </span>
            {document.note}
          </span>
        ),
      }))}
    />
  )
}

function without(loaded: DataProviderResult<AnyRecord | null>, isOffered: (document: AnyRecord) => boolean) {
  const data = loaded.data.filter((document) => !document || isOffered(document))
  return { ...loaded, data, total: loaded.total - (loaded.data.length - data.length) }
}
