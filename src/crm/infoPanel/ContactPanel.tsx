import { type ReactNode, useState } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { PreviewWrapper } from '../../masks/preview/PreviewWrapper.tsx'
import { StoredText } from '../../masks/preview/StoredText.tsx'
import { ContactPicker } from '../../pickers/ContactPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import type { ChosenPerson } from '../../ui/screens/screens.tsx'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { ComingPart, ComingValue } from '../../ui/waiting/Coming.tsx'
import { FailedAlert, NotLoaded } from '../../ui/waiting/FailedAlert.tsx'
import { categoryFields } from '../categories.ts'
import { type ContactPartner, contactsOf } from '../contact/partner.ts'
import { ContactCategories } from './Categories.tsx'
import { LabelRow, SectionHead } from './Fact.tsx'
import css from './infoPanel.module.css'
import { Reach } from './Reach.tsx'

const companyFields = { id: null, name: null } as const
const fields = {
  id: null,
  displayName: null,
  role: null,
  department: { id: null, name: null },
  eMail: null,
  note: null,
  businessPartner: { id: null, data: { customer: companyFields, supplier: companyFields } },
  ...categoryFields,
} as const

/** Contact details and facts of a contact. */
export function ContactPanel({ partner, person }: { partner: ContactPartner; person: ChosenPerson }) {
  const openMask = useMaskModal()
  const t = useT()
  const { data, pending, failed, refetch } = useDataProvider(
    {
      live: true,
      entity: 'contact',
      operationName: 'GetContactOfPanel',
      data: fields,
      filter: [...contactsOf(partner), { id: { $eq: person.id } }],
    },
    1,
  )
  const numbers = useDataProvider({
    live: ['contact'],
    entity: 'contactTelephonenumbers',
    operationName: 'GetDirectNumbers',
    data: { directDial: null, mobile: null },
    vars: { sdObjType: partner.type, sdObjMemberCode: partner.id, contactCode: person.id },
  })
  const [known] = numbers.data
  const number = (!numbers.pending && (known?.directDial || known?.mobile)) || undefined
  // While the next contact is loading, the previous one is shown.
  const contact = data.find((shown) => pending || shown?.id === person.id)
  const isWide = useIsScreenFrom('lg')
  const content = contact ? (
    <div key={contact.id} className={css.panel}>
      <Ways
        partner={partner}
        contact={contact}
        number={number}
        noNumber={
          numbers.pending ? (
            <ComingValue />
          ) : numbers.failed ? (
            <NotLoaded onTryAgain={numbers.refetch} />
          ) : (
            t('CONTACT.NO_DIRECT_NUMEBR')
          )
        }
      />
      <About partner={partner} contact={contact} />
    </div>
  ) : pending ? (
    <ComingPart />
  ) : failed ? (
    <FailedAlert text={t('MASK.RECORD_NOT_LOADED')} onTryAgain={refetch} />
  ) : (
    <p className={css.text}>{t('MASK.RECORD_NOT_FOUND')}</p>
  )
  // On small screens the page header contains the name and the back button.
  if (!isWide)
    return (
      <section className={css.small} aria-label={t('COMMON.PREVIEW')}>
        {content}
      </section>
    )
  const title = (
    <PickerPopover
      width={320}
      picker={
        <ContactPicker
          prefilter={contactsOf(partner)}
          value={contact}
          onChange={(chosen: { id: number } | null) => person.choose(chosen?.id)}
        />
      }
    >
      {({ ref, onClick }) => (
        <BaseActionButton
          rootRef={ref}
          title={<b>{contact?.displayName}</b>}
          color="text01"
          className={css.title}
          onClick={onClick}
        >
          <ChevronDownIcon size={16} />
        </BaseActionButton>
      )}
    </PickerPopover>
  )
  return (
    <PreviewWrapper
      title={title}
      onClose={() => person.choose(undefined)}
      onEdit={() => openMask({ entity: 'contact', id: person.id, template: partner })}
    >
      {content}
    </PreviewWrapper>
  )
}

interface Props {
  partner: ContactPartner
  contact: {
    id: number
    displayName?: string | null
    role?: string | null
    eMail?: string | null
    note?: string | null
    businessPartner?: { data?: { name?: string | null } | null } | null
    // biome-ignore lint/suspicious/noExplicitAny: the type of the form's values
    categoryAssignmentList?: any[] | null
  }
}

/** Shows the direct number. A click shows the others. */
function Ways({ partner, contact, number, noNumber }: Props & { number?: string; noNumber: ReactNode }) {
  const call = useCall()
  const { eMail, role, businessPartner } = contact
  return (
    <>
      <Reach
        way="phone"
        onClick={() => call({ partner: { ...partner, name: businessPartner?.data?.name }, contact, number })}
      >
        {number ?? noNumber}
      </Reach>
      <Reach way="mail" href={`mailto:${eMail}`}>
        {eMail}
      </Reach>
      {role && <LabelRow label="INPUTS.FUNCTION">{role}</LabelRow>}
    </>
  )
}

/** On phones these facts are collapsed, because users mostly want to call. */
function About({ partner, contact }: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      {(isWide || isOpen) && (
        <>
          <ContactCategories partner={partner} contact={contact} />
          <SectionHead title={t('COMMON.NOTE')} />
          <div className={css.text}>{contact.note?.trim() ? <StoredText value={contact.note} /> : '-'}</div>
        </>
      )}
      {!isWide && (
        <BaseActionButton
          title={t(isOpen ? 'COMMON.SHOW_LESS' : 'COMMON.SHOW_MORE')}
          horizontalPadding="s"
          alignment="left"
          onClick={() => setOpen(!isOpen)}
        />
      )}
    </>
  )
}
