import { Settings2 } from 'lucide-react'
import type { HTMLAttributes, Ref } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { findText, useT } from '../i18n/texts.ts'
import { usePopoverState } from '../lib/dom.ts'
import type { EntityType } from '../model/index.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledCheckbox } from '../ui/fields/LabeledCheckbox.tsx'
import { Popover } from '../ui/layers/Popover.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import css from './ListPickerSearchRow.module.css'
import { PickerSearchField } from './PickerSearchField.tsx'
import type { PickerSettings, PickerTabConfig } from './picker.ts'

interface Props {
  tab: PickerTabConfig
  search: string
  onSearch: (text: string) => void
  inputMode?: HTMLAttributes<HTMLElement>['inputMode']
  onlyFavorites: boolean
  onOnlyFavorites: (only: boolean) => void
  onBack?: () => void
  listId: string
  activeId?: string
  ref: Ref<HTMLInputElement>
}

/** The search field, the favourites filter and the picker's settings. */
export function ListPickerSearchRow({
  tab,
  search,
  onSearch,
  inputMode,
  onlyFavorites,
  onOnlyFavorites,
  onBack,
  listId,
  activeId,
  ref,
}: Props) {
  const t = useT()
  const { entity, favorites, settings, placeholder } = tab
  return (
    <PickerSearchField
      ref={ref}
      autoFocus
      inputMode={inputMode}
      placeholder={placeholder}
      value={onlyFavorites ? '' : search}
      disabled={onlyFavorites}
      onChange={onSearch}
      onBack={onBack}
      listId={listId}
      activeId={activeId}
    >
      {favorites && (
        <button
          type="button"
          className={css.toggle}
          aria-pressed={onlyFavorites}
          onClick={() => onOnlyFavorites(!onlyFavorites)}
        >
          {t('COMMON.FAVORITES')}
        </button>
      )}
      {settings && entity && <SettingsButton entity={entity} settings={settings} />}
    </PickerSearchField>
  )
}

function SettingsButton({ entity, settings }: { entity: EntityType; settings: PickerSettings }) {
  const t = useT()
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <>
      <IconButtonWithTooltip
        tooltip={t('COMMON.SETTINGS')}
        icon={<Settings2 size={18} aria-hidden />}
        onClick={handleClick}
      />
      <Popover {...popover} slotProps={{ paper: { className: css.settings } }}>
        {settings.filter && <FilterOptions entityType={entity} options={settings.filter.options} />}
        {settings.sort && <SortOptions entityType={entity} options={settings.sort.options} />}
      </Popover>
    </>
  )
}

interface FilterOptionsProps {
  entityType: EntityType
  options: NonNullable<PickerSettings['filter']>['options']
}

/** The setting stores the options that the user has switched off. */
function FilterOptions({ entityType, options }: FilterOptionsProps) {
  const t = useT()
  const { value: hidden, set } = useSetting(SettingsCatalogue.filterPickerEntities({ entityType }))
  return (
    <>
      <TitledDivider title={t('COMMON.FILTER')} />
      {options.map((option) => {
        const others = hidden.filter(({ key }) => key !== option.key)
        return (
          <LabeledCheckbox
            key={option.key}
            label={findText(`INPUTS.SHOW_${option.key.toUpperCase()}`)}
            checked={others.length === hidden.length}
            onChange={({ target }) => void set(target.checked ? others : [...others, option]).catch(() => {})}
          />
        )
      })}
    </>
  )
}

interface SortOptionsProps {
  entityType: EntityType
  options: readonly string[]
}

function SortOptions({ entityType, options }: SortOptionsProps) {
  const t = useT()
  const { value, set } = useSetting(
    SettingsCatalogue.sortPickerEntities({ entityType, defaultValue: options[0] ?? '' }),
  )
  return (
    <>
      <TitledDivider title={t('COMMON.SORTING')} />
      {options.map((option) => (
        <LabeledCheckbox
          key={option}
          control="radio"
          name="pickerSort"
          label={findText(`INPUTS.SORT.${option.toUpperCase()}`)}
          checked={value === option}
          onChange={() => void set(option).catch(() => {})}
        />
      ))}
    </>
  )
}
