import { useWatch } from 'react-hook-form'
import { onMap } from '../../core/place.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { siteAddress } from '../../lib/webAddress.ts'
import { useMask } from '../../masks/mask.tsx'
import { numberToCall } from '../../records/company.ts'
import { useCall } from '../../ui/call/useCall.ts'
import { WebsiteFavicon } from '../../ui/look/WebsiteFavicon.tsx'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { categoryFields } from '../categories.ts'
import { partnerOf } from '../contact/partner.ts'
import { CompanyCategories } from './Categories.tsx'
import { ContactList } from './ContactList.tsx'
import { ContactPanel } from './ContactPanel.tsx'
import { Fact, useKnownValues } from './Fact.tsx'
import { OpenPositions, Opportunities, ServiceContracts } from './figures.tsx'
import { ClosedWarning, type InfoItems, InfoPanel, Note } from './InfoPanel.tsx'
import { PersonContext } from './person.ts'
import { Reach } from './Reach.tsx'
import { RelationList } from './RelationList.tsx'
import { useShownPartner } from './useShownPartner.ts'

const fields = {
  id: null,
  name: null,
  number: null,
  isPrivateCustomer: null,
  extinct: null,
  street: null,
  postalCode: null,
  city: null,
  phoneNumber: null,
  mobileNumber: null,
  eMail: null,
  website: null,
  mainContactId: null,
  group: { id: null, name: null },
  firstContactDate: null,
  firstContactPerson: null,
  paymentDeadline: null,
  skonto: null,
  skontoDurationDays: null,
  skonto2: null,
  skonto2DurationDays: null,
  ...categoryFields,
  note: null,
} as const

/** Contact details and facts of a customer or supplier, or of one of their contacts. */
export function BusinessPartnerPreview({ person, ...props }: PreviewProps) {
  const partner = partnerOf({ entity: props.entity, id: props.ids[0] ?? '' })
  if (partner && person?.id) return <ContactPanel partner={partner} person={person} />
  return (
    <PersonContext value={person}>
      <CompanyPreview {...props} />
    </PersonContext>
  )
}

function CompanyPreview(props: PreviewProps) {
  const isSupplier = props.entity === 'supplier'
  return (
    <InfoPanel
      {...props}
      entity={isSupplier ? 'supplier' : 'customer'}
      fields={fields}
      mark={<Favicon />}
      warning={
        <ClosedWarning
          field="extinct"
          isClosed={(extinct: number) => extinct === -1}
          text={isSupplier ? 'FILES_PREVIEW.CLOSED_WARNING.SUPPLIER' : 'FILES_PREVIEW.CLOSED_WARNING.CUSTOMER'}
        />
      }
      items={items}
    />
  )
}

const Favicon = () => {
  const website: string | null = useWatch({ name: 'website' })
  return website && <WebsiteFavicon website={website} />
}

const items: InfoItems = {
  contactOptions: <Ways />,
  address: <Address />,
  number: <PartnerNumber />,
  group: (
    <Fact label="FILE_CONTACTS.GROUP" of={['group']}>
      {({ group }) => group?.name}
    </Fact>
  ),
  firstContact: (
    <Fact label="FILE_CONTACTS.FIRSTCONTACT" of={['firstContactDate', 'firstContactPerson']}>
      {({ firstContactDate, firstContactPerson }, t) => {
        const date = formatDateTime(firstContactDate, 'dd.MM.yyyy') ?? '-'
        return firstContactPerson ? `${date} ${t('COMMON.BY')} ${firstContactPerson}` : date
      }}
    </Fact>
  ),
  subscriptionContract: <ServiceContracts />,
  opportunities: <Opportunities />,
  payment: (
    <Fact
      label="FILE_CONTACTS.PAYMENTTERMS"
      of={['paymentDeadline', 'skonto', 'skontoDurationDays', 'skonto2', 'skonto2DurationDays']}
    >
      {({ paymentDeadline, skonto, skontoDurationDays, skonto2, skonto2DurationDays }, t) => (
        <>
          {paymentDeadline ? `${paymentDeadline} ${t('COMMON.DAYS_SHORT')}` : '-'}
          {discounts([skonto, skontoDurationDays], [skonto2, skonto2DurationDays]).map(([percent, days]) => (
            <div key={days}>{`${formatNumber(percent, { minimum: 0 })} % in ${days} ${t('COMMON.DAYS_SHORT')}`}</div>
          ))}
        </>
      )}
    </Fact>
  ),
  openDuePositions: <OpenPositions />,
  contactList: <ContactList />,
  categories: <CompanyCategories />,
  relations: <RelationList />,
  note: <Note />,
}

type Discount = [percent: number | null, days: number | null]
const discounts = (...terms: Discount[]) => terms.filter(([percent, days]) => percent && days)

function PartnerNumber() {
  const label = useMask().entity === 'supplier' ? 'FILE_CONTACTS.SUPPLIERNUM' : 'FILE_CONTACTS.CUSTOMERNUM'
  return (
    <Fact label={label} of={['number']}>
      {({ number }) => number || null}
    </Fact>
  )
}

function Ways() {
  const partner = useShownPartner()
  const call = useCall()
  const known = useKnownValues(['phoneNumber', 'mobileNumber', 'eMail', 'website'])
  const { eMail, website } = known
  const number = numberToCall(known)
  return (
    <>
      <Reach way="phone" onClick={() => call({ partner, number })}>
        {number}
      </Reach>
      <Reach way="mail" href={`mailto:${eMail}`}>
        {eMail}
      </Reach>
      <Reach way="web" href={website && siteAddress(website)}>
        {website}
      </Reach>
    </>
  )
}

function Address() {
  const { address, href } = onMap(useKnownValues(['street', 'postalCode', 'city']))
  return (
    <Reach way="address" href={href}>
      {address}
    </Reach>
  )
}
