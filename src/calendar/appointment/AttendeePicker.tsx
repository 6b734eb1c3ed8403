import { useState } from 'react'
import type { AnyRecord, AnyRequest } from '../../data/request.ts'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import type { PickerTabConfig } from '../../pickers/picker.ts'
import text from '../../ui/text.module.css'
import {
  type AppointmentAttendee,
  attendeeFromContactUnion,
  attendeeKey,
  attendeeLabel,
  attendeeName,
  attendeeOfContact,
  type ContactKind,
  contactFields,
  foundFields,
  partnerOf,
} from './attendees.ts'

const colleagues: ContactKind[] = ['BENUTZER', 'MITARBEITER']
const everybody: ContactKind[] = [
  ...colleagues,
  'KUNDE',
  'LIEFERANT',
  'KUNDENANSPRECHPARTNER',
  'LIEFERANTENANSPRECHPARTNER',
]

interface Props extends PickerProps {
  /** Whose people have a tab of their own, as records name a customer or supplier. */
  businessPartner?: AnyRecord | null
}

/** Colleagues, companies and their people. */
export function AttendeePicker({ businessPartner, ...picker }: Props) {
  const t = useT()
  const { search, ...typing } = useSearch()
  const chosen: AppointmentAttendee[] = [picker.value ?? []].flat() as AppointmentAttendee[]
  const named = { businessPartner, businessPartnerType: businessPartner?.businessPartnerType }
  const partners = new Map(
    [named, ...chosen.filter(({ userId }) => !userId)]
      .map(partnerOf)
      .flatMap((partner) => (partner.id ? [[`${partner.type} ${partner.id}`, partner]] : [])),
  )
  return (
    <AttendeeList
      {...picker}
      {...typing}
      tabs={[
        { label: t('COMMON.ALL'), ...peopleOf(everybody, search) },
        { label: t('COMMON.COLLEAGUES'), ...peopleOf(colleagues, search) },
        ...[...partners.values()].map((partner) => ({ label: partner.name, ...contactsOf(partner, search) })),
      ]}
    />
  )
}

/** Rooms and things. */
export function ResourcePicker(picker: PickerProps) {
  const { search, ...typing } = useSearch()
  return <AttendeeList {...picker} {...typing} tabs={[peopleOf(['RESSOURCE'], search)]} />
}

const AttendeeList = ({ ...picker }: PickerProps & { tabs: Omit<PickerTabConfig, keyof typeof shown>[] }) => (
  <ListPicker
    {...picker}
    layout="advanced"
    getItemKey={attendeeKey}
    renderChipContent={attendeeLabel}
    tabs={picker.tabs.map((tab) => ({ ...tab, ...shown }))}
  />
)

const shown = {
  filterBy: 'displayName',
  renderItemContent: (attendee: AppointmentAttendee) => {
    const company = attendee.contact && partnerOf(attendee).name
    return (
      <>
        <span title={attendeeName(attendee)}>{attendeeName(attendee)}</span>
        {company && (
          <span className={text.muted} title={company}>
            {company}
          </span>
        )}
      </>
    )
  },
}

/** The server is asked when somebody stops typing. */
function useSearch() {
  const [typed, onSearchValueChange] = useState('')
  return { search: `%${useDebounced(typed, 200).trim().replace(/\s+/g, '%')}%`, onSearchValueChange }
}

const peopleOf = (contactTypes: readonly ContactKind[], searchValue: string) => ({
  entity: 'contactUnionWrapper' as const,
  prepareRequest: (): AnyRequest => ({
    untyped: true,
    entity: 'contactUnionWrapper',
    data: foundFields,
    vars: { searchValue, contactTypes, maxRows: 700 },
  }),
  transformResponse: (loaded: DataProviderResult<AnyRecord | null>) => {
    const data = loaded.data
      .flatMap((found) => (found?.data && !found.data.hasLeft ? (attendeeFromContactUnion(found) ?? []) : []))
      .sort((a, b) => attendeeName(a).localeCompare(attendeeName(b)))
    return { ...loaded, data, total: data.length }
  },
})

const contactsOf = ({ type, id }: ReturnType<typeof partnerOf>, search: string) => ({
  entity: 'contact' as const,
  prepareRequest: (): AnyRequest => ({
    untyped: true,
    entity: 'contact',
    data: contactFields,
    sort: [{ field: 'displayName', direction: 'ASCENDING' }],
    filter: [
      { businessPartnerType: { $eq: type } },
      { businessPartnerId: { $eq: id } },
      { layedOff: { $eq: false } },
      { displayName: { $eq: search } },
    ],
  }),
  transformResponse: (loaded: DataProviderResult<AnyRecord | null>) => ({
    ...loaded,
    data: loaded.data.map((contact) => contact && attendeeOfContact(contact)),
  }),
})
