import { type KeyboardEvent, type ReactNode, useId, useRef, useState } from 'react'
import type { AnyRecord, AnyShape, DataFilter } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import { clamp } from '../lib/numbers.ts'
import type { EntityType } from '../model/index.ts'
import css from './ListPicker.module.css'
import { PickerSearchField } from './PickerSearchField.tsx'

/** Items that are there already, in place of a request. */
export interface FixedDataSet {
  data: AnyRecord[]
}

export interface ListPickerProps {
  value?: AnyRecord | null
  onChange?: (item: AnyRecord | null) => void
  /** A click on the chosen item takes it back. */
  clearable?: boolean
  entity: EntityType
  data: AnyShape
  prefilter?: DataFilter
  /** The fields that are searched. */
  filterBy: string | string[]
  sortBy?: string
  fixedDataSet?: FixedDataSet
  renderItemContent: (item: AnyRecord) => ReactNode
  onSearchValueChange?: (text: string) => void
  /** These two come from the popover on small screens. */
  fullscreen?: boolean
  onClose?: () => void
}

/** What is left to say where a picker knows its records. */
export type PickerProps = Pick<ListPickerProps, 'value' | 'onChange' | 'fullscreen' | 'onClose'>

/** Finds one record by a few typed letters and the arrow keys. */
export function ListPicker({
  value,
  onChange,
  clearable = true,
  entity,
  data,
  prefilter = [],
  filterBy,
  sortBy,
  fixedDataSet,
  renderItemContent,
  onSearchValueChange,
  fullscreen,
  onClose,
}: ListPickerProps) {
  const t = useT()
  const id = useId()
  const [search, setSearch] = useState('')
  const [active, setActive] = useState(0)
  const list = useRef<HTMLDivElement>(null)
  const fields = [filterBy].flat()

  const text = search.trim()
  const matches = text ? [{ $or: fields.map((field) => ({ [field]: { $eq: `%${text}%` } })) }] : []
  const loaded = useDataProvider(
    {
      untyped: true,
      entity,
      data,
      filter: [...prefilter, ...matches],
      sort: sortBy ? [{ field: sortBy, direction: 'ASCENDING' }] : undefined,
    },
    !!fixedDataSet,
  )
  const contains = (item: AnyRecord) =>
    fields.some((field) =>
      String(item[field] ?? '')
        .toLowerCase()
        .includes(search.toLowerCase()),
    )
  const items = fixedDataSet ? fixedDataSet.data.filter(contains) : loaded.data.filter((item) => item !== null)

  const choose = (item: AnyRecord) => onChange?.(clearable && isSame(item, value) ? null : item)
  const move = (to: number) => {
    const next = clamp(to, 0, items.length - 1)
    setActive(next)
    list.current?.children[next]?.scrollIntoView({ block: 'nearest' })
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const item = items[active]
    if (event.key === 'ArrowDown') move(active + 1)
    else if (event.key === 'ArrowUp') move(active - 1)
    else if (event.key === 'Enter' && item) choose(item)
    else return
    event.preventDefault()
  }
  return (
    <div className={css.picker} data-fullscreen={fullscreen ? '' : undefined}>
      <PickerSearchField
        autoFocus
        placeholder={t('PICKER.SEARCH.DEFAULT')}
        value={search}
        onChange={(text) => {
          setSearch(text)
          setActive(0)
          onSearchValueChange?.(text)
        }}
        onKeyDown={onKeyDown}
        onBack={onClose}
        listId={id}
        activeId={items.length ? `${id}-${active}` : undefined}
      />
      <div ref={list} id={id} role="listbox" aria-busy={loaded.loading} className={css.list}>
        {items.map((item, index) => (
          <div
            key={String(item.id ?? index)}
            id={`${id}-${index}`}
            role="option"
            aria-selected={isSame(item, value)}
            className={css.option}
            data-active={index === active ? '' : undefined}
            onPointerMove={() => setActive(index)}
            onClick={() => choose(item)}
          >
            {renderItemContent(item)}
          </div>
        ))}
        {!items.length && !loaded.pending && <p className={css.nothing}>{t('PICKER.NO_RESULTS_FOUND')}</p>}
      </div>
    </div>
  )
}

const isSame = (item: AnyRecord, value?: AnyRecord | null) => !!value && String(item.id) === String(value.id)
