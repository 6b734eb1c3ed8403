import { UserRound } from 'lucide-react'
import type { AnyRecord } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import text from '../ui/look/text.module.css'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

export const contactPickerFields = {
  id: null,
  displayName: null,
  firstName: null,
  name: null,
  role: null,
  salutation: { id: null, isFemale: null, isMale: null },
  businessPartnerId: null,
  businessPartnerType: null,
  eMail: null,
  phoneNumber: null,
  phoneNumber2: null,
  phoneNumber3: null,
  mobileNumber: null,
  mobileNumberPrivate: null,
  faxNumber: null,
  phoneNumberPrivate: null,
} as const

const keyOf = ({ businessPartnerType, id }: AnyRecord) => `${businessPartnerType} ${id}`

interface Props extends PickerProps {
  /** The id of the main contact, which is marked in the list. */
  mainContactId?: number | string | null
  /**
   * Set while the company is not known. The picker already takes a search. If the company is found, `prefilter` is
   * complete and the search is answered.
   */
  partnerSearch?: 'coming' | 'open'
}

const nobody = { coming: { data: [], pending: true }, open: { data: [] } }

/** The contacts of a business partner. Those who have left the company are on a second tab. */
export function ContactPicker({
  data,
  prefilter = [],
  mainContactId,
  favorites = true,
  partnerSearch,
  ...picker
}: Props) {
  const t = useT()
  const { filterConfig } = picker
  const tab = (label: string, layedOff: boolean) => ({
    entity: 'contact' as const,
    label,
    placeholder: t('CONTACT.SEARCH_PLACEHOLDER'),
    // Table columns can only be grouped by a few fields.
    data: filterConfig
      ? { id: null, displayName: null, role: null, businessPartnerType: null }
      : { ...contactPickerFields, layedOff: null, ...data },
    prefilter: [...prefilter, { layedOff: { $eq: layedOff } }],
    filterBy: ['name', 'firstName'],
    sortBy: 'name',
    favorites,
    fixedDataSet: partnerSearch && nobody[partnerSearch],
    renderItemContent: (contact: AnyRecord) => <ContactListItem contact={contact} mainContactId={mainContactId} />,
  })
  return (
    <ListPicker
      {...picker}
      // A column filter offers all contacts that occur in the column on one tab, regardless of `layedOff`.
      tabs={[tab(t('CONTACT.PRESENT'), false), ...(filterConfig ? [] : [tab(t('CONTACT.RETIRED'), true)])]}
      // Contacts of customers and suppliers can have the same id. In forms only the id counts, because their values may
      // lack the type.
      getItemKey={filterConfig ? keyOf : undefined}
      getTabIndex={({ layedOff }) => (layedOff ? 1 : 0)}
    />
  )
}

function ContactListItem({ contact, mainContactId }: { contact: AnyRecord; mainContactId: Props['mainContactId'] }) {
  const t = useT()
  const { id, salutation, displayName, role } = contact
  const isMain = !!mainContactId && String(id) === String(mainContactId)
  return (
    <>
      {salutation?.isFemale && <span className={text.muted}>{t('COMMON.FEMALE')}</span>}
      {salutation?.isMale && <span className={text.muted}>{t('COMMON.MALE')}</span>}
      <span title={displayName}>{displayName}</span>
      {role && (
        <span className={text.muted} title={role}>
          {role}
        </span>
      )}
      {isMain && <UserRound size={16} aria-label={t('COMMON.MAIN_CONTACT')} />}
    </>
  )
}
