import type { CSSProperties } from 'react'
import { t, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../fields/LabeledCheckbox.tsx'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { FailedAlert } from '../waiting/FailedAlert.tsx'
import css from './SelectionFilter.module.css'
import type { useMultiSelection } from './useMultiSelection.ts'

export interface FilterItem<Id extends number | string = number> {
  id: Id
  name: string
  /** The colour of the checkbox. */
  color?: string
}

interface SelectionProps<Id extends number | string = number> {
  items: readonly FilterItem<Id>[]
  selection: ReturnType<typeof useMultiSelection<FilterItem<Id>>>
  /** Set when some items could not be loaded. */
  onTryAgain?: () => void
}

/** Selects the kinds of items that a calendar shows, in a line below it. */
export function SelectionFilterFooter<Id extends number | string>({
  title,
  ...choice
}: SelectionProps<Id> & { title: string }) {
  const t = useT()
  const { selection } = choice
  return (
    <footer className={css.footer}>
      <span>{title}:</span>
      <BaseActionButton
        title={t(selection.isEverythingSelected ? 'COMMON.SELECT_NONE' : 'COMMON.SELECT_ALL')}
        onClick={selection.toggleAll}
      />
      <TitledDivider orientation="vertical" className={css.rule} />
      <SelectionBoxes {...choice} />
    </footer>
  )
}

export const SelectionBoxes = <Id extends number | string>({
  items,
  selection: { isSelected, toggle },
  onTryAgain,
}: SelectionProps<Id>) => (
  <>
    {items.map((item) => (
      <LabeledCheckbox
        key={item.id}
        fitContent
        className={css.item}
        style={{ '--box': item.color } as CSSProperties}
        label={item.name}
        checked={isSelected(item)}
        onChange={(event) => toggle(item, event.target.checked)}
      />
    ))}
    {onTryAgain && <FailedAlert onTryAgain={onTryAgain} text={t('LISTS_PAGES.FAILED')} />}
  </>
)
