import { useState } from 'react'
import type { AnyRecord, AnyRequest } from '../../data/request.ts'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { matchesWords, type PickerTabConfig } from '../../pickers/picker.ts'
import {
  type AppointmentAttendee,
  attendeeFromContactUnion,
  attendeeKey,
  attendeeLabel,
  attendeeName,
  attendeeOfContact,
  attendingContactFields,
  type ContactKind,
  companyOfAttendee,
  foundFields,
  wholeAttendeeLabel,
} from '../../records/attendees.ts'
import text from '../../ui/look/text.module.css'
import css from './appointment.module.css'

const colleagues: ContactKind[] = ['BENUTZER', 'MITARBEITER']
const everybody: ContactKind[] = [
  ...colleagues,
  'KUNDE',
  'LIEFERANT',
  'KUNDENANSPRECHPARTNER',
  'LIEFERANTENANSPRECHPARTNER',
]

interface Props extends PickerProps {
  /** The company whose contacts get their own tab. */
  businessPartner?: AnyRecord | null
}

/** Selects colleagues, companies and their contacts. */
export function AttendeePicker({ businessPartner, ...picker }: Props) {
  const t = useT()
  const chosen = [picker.value ?? []].flat() as AppointmentAttendee[]
  const named = { businessPartner, businessPartnerType: businessPartner?.businessPartnerType }
  const partners = new Map(
    [named, ...chosen.filter(({ userId }) => !userId)]
      .map(companyOfAttendee)
      .flatMap((partner) => (partner.id ? [[`${partner.type} ${partner.id}`, partner]] : [])),
  )
  return (
    <AttendeeList
      {...picker}
      tabsFor={(search) => [
        { label: t('COMMON.ALL'), ...peopleOf(everybody, search) },
        { label: t('COMMON.COLLEAGUES'), ...peopleOf(colleagues, search) },
        ...[...partners.values()].map((partner) => ({ label: partner.name, ...contactsOf(partner, search) })),
      ]}
    />
  )
}

/** Selects resources, such as rooms. */
export const ResourcePicker = (picker: PickerProps) => (
  <AttendeeList {...picker} tabsFor={(search) => [peopleOf(['RESSOURCE'], search)]} />
)

/** Names are cut on wide screens, where a tooltip shows the whole text. Phones wrap them. */
export const useAttendeeLabel = () => (useIsScreenFrom('md') ? attendeeLabel : wholeAttendeeLabel)

type Loaded = DataProviderResult<AnyRecord | null>
interface Tab extends Pick<PickerTabConfig, 'label' | 'entity' | 'prepareRequest'> {
  transformResponse: (loaded: Loaded) => Loaded
}

function AttendeeList({ tabsFor, ...picker }: PickerProps & { tabsFor: (search: string) => Tab[] }) {
  const labelOf = useAttendeeLabel()
  const [typed, setTyped] = useState('')
  // The request is sent when the user stops typing. Until then, Enter must not select an outdated result.
  const search = useDebounced(typed, 200)
  const isTyping = search !== typed
  return (
    <ListPicker
      {...picker}
      layout="advanced"
      getItemKey={attendeeKey}
      renderChipContent={labelOf}
      onSearchValueChange={setTyped}
      tabs={tabsFor(`%${search.trim().replace(/\s+/g, '%')}%`).map(({ transformResponse, ...tab }) => ({
        ...tab,
        filterBy: 'displayName',
        isMeant: isColleagueNamed,
        renderItemContent: AttendeeItem,
        transformResponse: (loaded) => transformResponse({ ...loaded, pending: loaded.pending || isTyping }),
      }))}
    />
  )
}

/** "Georg" means the colleague Georg Richter, not the customer's contact Georg Albrecht. */
const isColleagueNamed = (attendee: AppointmentAttendee, search: string) =>
  !!attendee.user && matchesWords(attendeeName(attendee), search)

function AttendeeItem(attendee: AppointmentAttendee) {
  const name = attendeeName(attendee)
  const company = attendee.contact && companyOfAttendee(attendee).name
  return (
    <>
      <span title={name}>{name}</span>
      {company && (
        <span className={`${text.muted} ${css.company}`} title={company}>
          {company}
        </span>
      )}
    </>
  )
}

const peopleOf = (contactTypes: readonly ContactKind[], searchValue: string): Tab => ({
  entity: 'contactUnionWrapper',
  prepareRequest: (): AnyRequest => ({
    untyped: true,
    entity: 'contactUnionWrapper',
    data: foundFields,
    vars: { searchValue, contactTypes, maxRows: 700 },
  }),
  transformResponse: (loaded) => {
    const present = loaded.data.flatMap((found) =>
      found?.data && !found.data.hasLeft ? (attendeeFromContactUnion(found) ?? []) : [],
    )
    const data = sortedByName(present, attendeeName)
    return { ...loaded, data, total: data.length }
  },
})

const contactsOf = ({ type, id }: ReturnType<typeof companyOfAttendee>, search: string): Tab => ({
  entity: 'contact',
  prepareRequest: (): AnyRequest => ({
    untyped: true,
    entity: 'contact',
    data: attendingContactFields,
    sort: [{ field: 'displayName', direction: 'ASCENDING' }],
    filter: [
      { businessPartnerType: { $eq: type } },
      { businessPartnerId: { $eq: id } },
      { layedOff: { $eq: false } },
      { displayName: { $eq: search } },
    ],
  }),
  transformResponse: (loaded) => ({
    ...loaded,
    data: loaded.data.map((contact) => contact && attendeeOfContact(contact)),
  }),
})
