import { Fragment, type KeyboardEvent, use, useState } from 'react'
import type { AnyRecord, DataFilter } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isOfInputMethod } from '../../lib/keys.ts'
import { shorten } from '../../lib/text.ts'
import { recipientOf } from '../../masks/email/recipients.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { contactPickerFields } from '../../pickers/ContactPicker.tsx'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { ClosePickerContext, ConfirmedSearchContext } from '../../pickers/PickerPopover.tsx'
import { matchesWords, type PickerTabConfig, toItemArray } from '../../pickers/picker.ts'
import { TypedTextContext } from '../../pickers/typedText.tsx'
import text from '../../ui/look/text.module.css'
import css from './EmailTab.module.css'
import { recipientFields } from './knownRecipients.ts'
import { bareAddress, freeAddressRecipient, typedAddresses, withTyped } from './storedRecipients.ts'

interface Props extends PickerProps {
  /** The company of the mail. Its contacts get their own tab. */
  businessPartner?: AnyRecord | null
}

const foundFields = {
  id: null,
  mailAddress: null,
  contact: recipientFields,
} as const

type Loaded = Parameters<NonNullable<PickerTabConfig['transformResponse']>>[0]

/**
 * Selects contacts and companies by name or address. The user can also type or paste complete addresses, which are taken
 * when the picker closes.
 */
export function MailRecipientPicker({ businessPartner, ...picker }: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('md')
  const close = use(ClosePickerContext)
  const confirmedSearch = use(ConfirmedSearchContext)
  const [typed, setTyped] = useState('')
  const { complete, rest } = typedAddresses(typed)
  const unanswered = use(TypedTextContext)
  const takeAddresses = () => {
    // After a choice, the search field still shows the text that has led to it.
    const { complete, rest } = typedAddresses(unanswered.get())
    const chosen = toItemArray(picker.value)
    const known = chosen.map(({ mailAddress }) => bareAddress(mailAddress))
    const added = complete.filter((address) => !known.includes(address)).map(freeAddressRecipient)
    if (added.length) picker.onChange?.([...chosen, ...added])
    const email = rest.join(', ')
    if (email) confirmedSearch?.fail(email, t('ERROR.INVALID_EMAIL_ADDRESS', { email }))
    else close()
  }
  const onKeyDown = (event: KeyboardEvent) => {
    if (!(event.target instanceof HTMLInputElement) || isOfInputMethod(event) || !complete.length) return
    // The list would add only one of several addresses.
    const isForAll = event.key === 'Enter' && complete.length + rest.length > 1
    if (!isForAll && event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    takeAddresses()
  }

  const tab = (label: string, more: Partial<PickerTabConfig>, toRecipient = itself): PickerTabConfig => ({
    label,
    filterBy: 'mailAddress',
    isMeant,
    renderItemContent: (item, items) => <MailRecipientItem item={item} items={items} />,
    transformResponse: (loaded: Loaded) => {
      const found = loaded.data.map((item) => item && toRecipient(item))
      const data = withTyped(found, complete)
      return { ...loaded, data, total: loaded.total + data.length - found.length }
    },
    ...more,
  })
  const search = (vars?: object): Partial<PickerTabConfig> => ({
    entity: 'mailSearchContactsResultItem',
    prepareRequest: ({ search }) => ({
      untyped: true,
      entity: 'mailSearchContactsResultItem',
      data: foundFields,
      vars: { searchValue: `%${search}%`, ...vars },
    }),
  })
  const people = businessPartner?.id ? peopleOf(businessPartner) : undefined
  return (
    <div className={css.recipients} onKeyDownCapture={onKeyDown}>
      <ListPicker
        {...picker}
        layout="advanced"
        inputMode="email"
        // A typed name chooses from the list, as in other pickers.
        onLeave={complete.length ? takeAddresses : undefined}
        onSearchValueChange={setTyped}
        renderChipContent={({ mailAddress }) => mailAddress}
        tabs={[
          tab(t('COMMON.ALL'), search()),
          tab(t('COMMON.COLLEAGUES'), search({ filterTypes: ['MITARBEITER'] })),
          // The tabs of a phone scroll, so they have room for the whole name.
          ...(people ? [tab(isPhone ? people.name : shorten(people.name, 10), people.source, people.toRecipient)] : []),
        ]}
      />
    </div>
  )
}

/** A whole address, or the name of a colleague: "Georg" means Georg Richter, not the customer's contact Georg Albrecht. */
function isMeant({ mailAddress, contact }: AnyRecord, search: string) {
  const isColleague = contact?.__typename === 'Benutzer' && matchesWords(contact.displayName ?? '', search)
  return isColleague || mailAddress?.toLowerCase() === search.toLowerCase()
}

const itself = (item: AnyRecord) => item

interface People {
  name: string
  source: Partial<PickerTabConfig>
  toRecipient: (contact: AnyRecord) => AnyRecord
}

/** All contacts of a company that have an e-mail address. */
function peopleOf(partner: AnyRecord): People {
  const type = ObjectTypeByEntity[businessPartnerEntity(partner)]
  // A customer and a supplier can have the same id.
  const isThere: DataFilter = [
    { businessPartnerId: { $eq: partner.id } },
    { businessPartnerType: { $eq: type } },
    { layedOff: { $eq: false } },
    { eMail: { $eq: '%@%' } },
  ]
  return {
    name: String(partner.name ?? ''),
    toRecipient: (contact: AnyRecord) => ({ ...recipientOf(contact, type), contact }),
    source: {
      entity: 'contact',
      prepareRequest: ({ search }) => ({
        untyped: true,
        entity: 'contact',
        data: contactPickerFields,
        sort: [{ field: 'displayName', direction: 'ASCENDING' }],
        filter: [...isThere, { displayName: { $eq: `%${search.split(' ').join('%')}%` } }],
      }),
    },
  }
}

const kinds = {
  Kunde: 'COMMON.CUSTOMER',
  Lieferant: 'COMMON.SUPPLIER',
  Benutzer: 'COMMON.USER',
  Mitarbeiter: 'COMMON.USER',
} as const

/** Adds the name if several results have the same address. */
function MailRecipientItem({ item, items }: { item: AnyRecord; items: readonly (AnyRecord | null)[] }) {
  const t = useT()
  const { mailAddress, contact } = item
  const name = contact?.displayName ?? contact?.name ?? contact?.loginName
  const isSame = (other: AnyRecord | null) => other?.mailAddress?.toLowerCase() === mailAddress?.toLowerCase()
  const kind = Object.entries(kinds).find(([prefix]) => String(item.id).startsWith(prefix))?.[1]
  return (
    <span className={css.recipient} title={name ? `${name} <${mailAddress}>` : mailAddress}>
      {name || breakable(mailAddress)}
      {name && <span className={text.muted}>{breakable(` <${mailAddress}>`)}</span>}
      {kind && items.filter(isSame).length > 1 && ` | ${t(kind)}`}
    </span>
  )
}

/** An address that can continue on the next line after a dot or the "@". */
const breakable = (address: string) =>
  address.split(/(?<=[.@])/).map((part, index) => (
    <Fragment key={index}>
      {index > 0 && <wbr />}
      {part}
    </Fragment>
  ))
