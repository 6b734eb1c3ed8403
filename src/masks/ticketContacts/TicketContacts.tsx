import type { ReactNode } from 'react'
import type { AnyRecord } from '../../data/request.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import type { Callee } from '../../ui/call/useTelephoneNumbers.ts'
import { Popover } from '../../ui/layers/Popover.tsx'
import { insiders, outsiders } from './people.ts'
import css from './TicketContacts.module.css'

interface Props {
  ticket: AnyRecord
  open: boolean
  anchorEl: HTMLElement | null
  onClose: () => void
}

/** The people involved in a ticket. A click on a person shows their phone numbers. */
export function TicketContacts({ ticket, onClose, ...popover }: Props) {
  const t = useT()
  const call = useCall()
  const { businessPartner, contact } = ticket
  const partner = businessPartner?.data
  const entity = businessPartnerEntity(businessPartner)
  const { data: contacts, pending } = useDataProvider(
    {
      entity: 'contact',
      data: { id: null, displayName: null, layedOff: null },
      filter: [
        { businessPartnerId: { $eq: partner?.id } },
        { businessPartnerType: { $eq: ObjectTypeByEntity[entity] } },
      ],
      skip: !partner,
    },
    WHOLE_LIST,
  )
  const people = outsiders(contacts, contact)
  const company = partner && { entity, id: partner.id, name: partner.name }
  const choose = (callee: Callee) => {
    onClose()
    call(callee)
  }
  return (
    <Popover {...popover} onClose={onClose}>
      {partner && (
        <People
          title={t('TICKET.EXTERNAL')}
          people={people}
          chosen={contact?.id}
          onChoose={(contact) => choose({ partner: company, contact })}
        >
          {!pending && !people.length && (
            <BaseActionButton alignment="left" title={partner.name} onClick={() => choose({ partner: company })} />
          )}
        </People>
      )}
      <People title={t('TICKET.INTERNAL')} people={insiders(ticket)} onChoose={(user) => choose({ user })} />
    </Popover>
  )
}

interface PeopleProps {
  title: string
  people: AnyRecord[]
  chosen?: number
  onChoose: (person: { id: number; displayName: string }) => void
  /** Shown below them. */
  children?: ReactNode
}

const People = ({ title, people, chosen, onChoose, children }: PeopleProps) => (
  <section className={css.people}>
    <h3>{title}</h3>
    {people.map((person) => (
      <BaseActionButton
        key={person.id}
        className={person.id === chosen ? css.chosen : undefined}
        alignment="left"
        title={person.displayName}
        onClick={() => onChoose(person as { id: number; displayName: string })}
      />
    ))}
    {children}
  </section>
)
