import { useState } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import type { AnyRecord, DataFilter } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { businessPartnerEntity } from '../model/objectTypes.ts'
import text from '../ui/look/text.module.css'
import { WebsiteFavicon } from '../ui/look/WebsiteFavicon.tsx'
import css from './BusinessPartnerPicker.module.css'
import { contactPickerFields } from './ContactPicker.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'
import type { PickerSettings, PickerTabConfig } from './picker.ts'

/** The server's names for customers and suppliers, as record types and in relations. */
const kinds = {
  customer: { __typename: 'Kunde', type: 'KUNDE', label: 'COMMON.CUSTOMER', search: 'CUSTOMER.SEARCH_PLACEHOLDER' },
  supplier: {
    __typename: 'Lieferant',
    type: 'LIEFERANT',
    label: 'COMMON.SUPPLIER',
    search: 'SUPPLIER.SEARCH_PLACEHOLDER',
  },
} as const
export type BusinessPartnerEntity = keyof typeof kinds
const both = Object.keys(kinds) as BusinessPartnerEntity[]

/** A customer and a supplier can have the same id. */
const keyOf = (partner: AnyRecord) => `${businessPartnerEntity(partner)} ${partner.id}`

/** A filter that excludes one company. */
export const otherThan = (partner: AnyRecord | null | undefined, entity: BusinessPartnerEntity): DataFilter =>
  partner?.id && businessPartnerEntity(partner) === entity ? [{ id: { $ne: partner.id } }] : []

export const businessPartnerPickerFields = {
  id: null,
  name: null,
  note: null,
  number: null,
  extinct: null,
  website: null,
  mainContact: contactPickerFields,
} as const

const businessPartnerPickerSettings: PickerSettings = {
  filter: { options: [{ key: 'extinct', query: { $eq: 0 } }] },
  sort: { options: ['name', 'number'] },
}

interface Props extends PickerProps {
  /** Without it customers and suppliers are offered on two tabs. */
  entities?: readonly BusinessPartnerEntity[]
  /** The company to exclude. */
  except?: AnyRecord | null
  onTabChange?: (entity: BusinessPartnerEntity) => void
}

export function BusinessPartnerPicker({
  entities = both,
  data,
  prefilter = [],
  except,
  favorites,
  filterConfig,
  onTabChange,
  ...picker
}: Props) {
  const t = useT()
  const isNarrow = !useIsScreenFrom('md') && !!filterConfig
  const [entity, setEntity] = useState(entities[0]!)
  const { value: sortBy } = useSetting(
    SettingsCatalogue.sortPickerEntities({ entityType: entity, defaultValue: 'name' }),
  )
  const tabs = entities.map(
    (entity): PickerTabConfig => ({
      entity,
      label: t(kinds[entity].label),
      placeholder: t(kinds[entity].search),
      data: { ...businessPartnerPickerFields, ...data },
      prefilter: [...prefilter, ...otherThan(except, entity)],
      filterBy: ['name', 'number'],
      sortBy,
      isOfferedLast: isClosed,
      useSearchHistory: true,
      favorites,
      settings: businessPartnerPickerSettings,
      renderItemContent: (partner) => (
        <PartnerItem partner={partner} isSortedByName={sortBy === 'name'} isNarrow={isNarrow} />
      ),
    }),
  )

  const { __typename, type } = kinds[entity]
  return (
    <ListPicker
      {...picker}
      tabs={tabs}
      searchesAllTabs={!filterConfig}
      getItemKey={entities.length > 1 ? keyOf : undefined}
      getTabIndex={(item) => Math.max(0, entities.indexOf(businessPartnerEntity(item)))}
      onTabChange={(shown) => {
        setEntity(shown as BusinessPartnerEntity)
        onTabChange?.(shown as BusinessPartnerEntity)
      }}
      filterConfig={
        filterConfig && {
          ...filterConfig,
          __typename,
          // The filtered column can contain both kinds.
          filter: [...(filterConfig.filter ?? []), ...(entities.length > 1 ? [ofType(type)] : [])],
        }
      }
    />
  )
}

const ofType = (type: string) => ({ $or: [{ businessPartnerType: { $eq: type } }] })

const isClosed = ({ extinct }: AnyRecord) => Number(extinct) === -1

interface PartnerItemProps {
  partner: AnyRecord
  isSortedByName: boolean
  /** In the filters of a phone, the name and the number share two whole lines. */
  isNarrow: boolean
}

function PartnerItem({ partner, isSortedByName, isNarrow }: PartnerItemProps) {
  const t = useT()
  const { name, number, website } = partner
  const nameElement = (
    <span title={name} className={`${css.name} ${isClosed(partner) ? text.struck : ''}`}>
      {name || t('COMMON.NONE')}
    </span>
  )
  const numberElement = number ? <span className={text.muted}>{isSortedByName ? number : `${number} |`}</span> : null
  if (isNarrow)
    return (
      <span>
        {isSortedByName ? nameElement : numberElement} {isSortedByName ? numberElement : nameElement}
      </span>
    )
  return (
    <>
      <WebsiteFavicon website={website} name={name} />
      {isSortedByName ? nameElement : numberElement}
      {isSortedByName ? numberElement : nameElement}
    </>
  )
}
