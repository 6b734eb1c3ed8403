import type { CSSProperties } from 'react'
import { useT } from '../i18n/texts.ts'
import { BaseActionButton } from './BaseActionButton.tsx'
import { LabeledCheckbox } from './LabeledCheckbox.tsx'
import css from './SelectionFilter.module.css'
import { TitledDivider } from './TitledDivider.tsx'
import type { useMultiSelection } from './useMultiSelection.ts'

export interface FilterItem<Id extends number | string = number> {
  id: Id
  name: string
  /** Of its check box. */
  color?: string
}

export interface SelectionProps<Id extends number | string = number> {
  items: readonly FilterItem<Id>[]
  selection: ReturnType<typeof useMultiSelection<FilterItem<Id>>>
}

/** Which kinds of things a calendar shows, in one line below it. */
export function SelectionFilterFooter<Id extends number | string>({
  title,
  items,
  selection,
}: SelectionProps<Id> & { title: string }) {
  const t = useT()
  return (
    <footer className={css.footer}>
      <span>{title}:</span>
      <BaseActionButton
        title={t(selection.isEverythingSelected ? 'COMMON.SELECT_NONE' : 'COMMON.SELECT_ALL')}
        onClick={selection.toggleAll}
      />
      <TitledDivider orientation="vertical" className={css.rule} />
      <SelectionBoxes items={items} selection={selection} />
    </footer>
  )
}

export const SelectionBoxes = <Id extends number | string>({
  items,
  selection: { isSelected, toggle },
}: SelectionProps<Id>) =>
  items.map((item) => (
    <LabeledCheckbox
      key={item.id}
      fitContent
      className={css.item}
      style={{ '--box': item.color } as CSSProperties}
      label={item.name}
      checked={isSelected(item)}
      onChange={(event) => toggle(item, event.target.checked)}
    />
  ))
