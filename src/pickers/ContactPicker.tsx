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
  /** Marked in the list. */
  mainContactId?: number | string | null
}

/** The people of a business partner, those who have left on a tab of their own. */
export function ContactPicker({ data, prefilter = [], mainContactId, favorites = true, ...picker }: Props) {
  const t = useT()
  const { filterConfig } = picker
  const tab = (label: string, layedOff: boolean) => ({
    entity: 'contact' as const,
    label,
    placeholder: t('CONTACT.SEARCH_PLACEHOLDER'),
    // A column of a table is grouped by few fields only.
    data: filterConfig
      ? { id: null, displayName: null, role: null, businessPartnerType: null }
      : { ...contactPickerFields, layedOff: null, ...data },
    prefilter: [...prefilter, { layedOff: { $eq: layedOff } }],
    filterBy: ['name', 'firstName'],
    sortBy: 'name',
    favorites,
    renderItemContent: (contact: AnyRecord) => <ContactListItem contact={contact} mainContactId={mainContactId} />,
  })
  return (
    <ListPicker
      {...picker}
      // The column holds who it holds, whether he is still there or not.
      tabs={[tab(t('CONTACT.PRESENT'), false), ...(filterConfig ? [] : [tab(t('CONTACT.RETIRED'), true)])]}
      // A customer's and a supplier's contact may have the same number. Forms do not always know whose theirs is.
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
