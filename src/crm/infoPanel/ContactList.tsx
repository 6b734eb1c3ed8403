import { Mail, NotebookPen } from 'lucide-react'
import { use, useMemo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { usePermissions } from '../../data/permissions.ts'
import { useDataMutation } from '../../data/save.ts'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import { entityName, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { ReadingContext } from '../../masks/preview/PreviewForm.tsx'
import { useMayReplace } from '../../masks/saving/useMayReplace.ts'
import type { RecordOf } from '../../model/fields.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import { TextEditDialog } from '../../ui/fields/TextEditDialog.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import text from '../../ui/look/text.module.css'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { type ContactPartner, contactsOf } from '../contact/partner.ts'
import { AddFactButton, SectionHead } from './Fact.tsx'
import css from './infoPanel.module.css'
import { PersonContext } from './person.ts'
import { useShownPartner } from './useShownPartner.ts'

const fields = {
  id: null,
  displayName: null,
  name: null,
  firstName: null,
  role: null,
  department: { id: null, name: null },
  eMail: null,
  phoneNumber: null,
  phoneNumber2: null,
  phoneNumber3: null,
  phoneNumberPrivate: null,
  mobileNumber: null,
  mobileNumberPrivate: null,
  layedOff: null,
  note: null,
} as const
type Contact = RecordOf<'contact', typeof fields>

/** The number of contacts loaded first. Few companies have more. */
const FIRST = 100

/** The contacts of a company, the main contact first, with buttons to call or write. */
export function ContactList() {
  const t = useT()
  const person = use(PersonContext)
  const partner = useShownPartner()
  const isPrivate: boolean = useWatch({ name: 'isPrivateCustomer' })
  const mainContactId: number = useWatch({ name: 'mainContactId' })
  const { isInaccessible } = useInaccessibleFields()
  const { value: hidesFormer } = useSetting(SettingsCatalogue.fileHideLeftContacts())
  const [isWhole, setWhole] = useState(false)
  const openMask = useMaskModal()
  const { canAdd } = usePermissions().untypedPermissions('contact', partner.entity)
  // On small screens the company's page has a separate view of its contacts.
  const isElsewhere = !useIsScreenFrom('lg') && !!person
  const isHidden = isPrivate || isElsewhere || isInaccessible(partner.entity, 'contactList')
  const { data, total, pending, failed, refetch } = useDataProvider(
    {
      live: true,
      entity: 'contact',
      operationName: 'GetContactsOfPanel',
      data: fields,
      filter: [...contactsOf(partner), ...(hidesFormer ? [{ layedOff: { $eq: false } }] : [])],
      // The main contact comes first, so that the first page always contains it.
      sort: [
        { field: 'isMainContact', direction: 'DESCENDING' },
        { field: 'name', direction: 'ASCENDING' },
      ],
      skip: isHidden,
    },
    isWhole ? WHOLE_LIST : FIRST,
  )
  const contacts = useMemo(
    () =>
      data
        .filter((contact) => contact !== null)
        .sort(
          (one, other) =>
            Number(other.id === mainContactId) - Number(one.id === mainContactId) ||
            (one.name ?? '').localeCompare(other.name ?? ''),
        ),
    [data, mainContactId],
  )
  if (isHidden) return null
  const open = (id?: number) => openMask({ entity: 'contact', id, template: partner })
  return (
    <section aria-label={t('FILE_CONTACTS.CONTACTS')}>
      <SectionHead title={t('FILE_CONTACTS.CONTACTS')}>
        <AddFactButton name={entityName('contact')} disabled={!canAdd()} onClick={() => open()} />
      </SectionHead>
      <div className={css.long}>
        {failed && <FailedAlert text={t('LISTS_PAGES.FAILED')} onTryAgain={refetch} />}
        {pending && !contacts.length && <ComingLines />}
        {contacts.map((contact) => (
          <ContactRow
            key={contact.id}
            contact={contact}
            isMain={contact.id === mainContactId}
            onEdit={() => open(contact.id)}
            onChoose={person && (() => person.choose(contact.id))}
          />
        ))}
        {!isWhole && !pending && total > contacts.length && (
          <div className={css.all}>
            <BaseActionButton
              title={`${t('FILE_CONTACTS.ALL_CONTACTS')} (${total})`}
              alignment="left"
              onClick={() => setWhole(true)}
            />
          </div>
        )}
      </div>
    </section>
  )
}

interface ContactRowProps {
  contact: Contact
  isMain: boolean
  onEdit: () => void
  onChoose?: () => void
}

function ContactRow({ contact, isMain, onEdit, onChoose }: ContactRowProps) {
  const t = useT()
  const partner = useShownPartner()
  const call = useCall()
  const isReading = use(ReadingContext)
  const mayEdit = usePermissions().untypedPermissions('contact', partner.entity).canEdit()
  const { open, close } = useDialogs()
  const { name, firstName, role, department, eMail } = contact
  const about = [role, department?.name].filter(Boolean)
  const number =
    contact.phoneNumber ||
    contact.mobileNumber ||
    contact.phoneNumber2 ||
    contact.phoneNumber3 ||
    contact.phoneNumberPrivate ||
    contact.mobileNumberPrivate
  const who = [name, firstName].filter(Boolean).join(' ')
  const openNote = () => {
    const { id } = open(ContactNote, { contact, partner, mayEdit, onClose: () => close(id) })
  }
  return (
    <div className={css.person} data-main={isMain || undefined} data-former={contact.layedOff || undefined}>
      <span className={css.who} title={[who, ...about].join(' | ')}>
        {onChoose ? (
          <button type="button" onClick={onChoose}>
            <b>{who}</b>
          </button>
        ) : (
          <b>{who}</b>
        )}
        <span className={text.fine}>{about.join(' | ')}</span>
      </span>
      <span className={css.actions}>
        {!isReading && (
          <IconButtonWithTooltip
            icon={<NotebookPen size={18} />}
            tooltip={t('COMMON.NOTE')}
            disabled={!mayEdit && !contact.note?.trim()}
            disableReason={t('COMMON.NO_EDIT_RIGHT')}
            onClick={openNote}
          />
        )}
        {eMail && (
          <IconButtonWithTooltip icon={<Mail size={18} />} tooltip={t('INPUTS.EMAIL')} href={`mailto:${eMail}`} />
        )}
        {number && <ActionIconButton action="call" iconSize={18} onClick={() => call({ partner, contact, number })} />}
        {!isReading && <ActionIconButton action="edit" iconSize={18} onClick={onEdit} />}
      </span>
    </div>
  )
}

interface ContactNoteProps {
  open: boolean
  contact: Contact
  partner: ContactPartner
  mayEdit: boolean
  onClose: () => void
}

/** The note of a contact. It does not belong to the row, which can disappear while the user is typing. */
function ContactNote({ open, contact: { id, note }, partner, mayEdit, onClose }: ContactNoteProps) {
  const t = useT()
  const stored = note ?? ''
  const [save] = useDataMutation({ entity: 'contact', responseData: { id: null, note: null } })
  const mayReplace = useMayReplace(
    { entity: 'contact', data: { note: null }, filter: [...contactsOf(partner), { id: { $eq: id } }] },
    (contact) => contact.note,
    { mustExist: true },
  )
  const saveNote = async (note: string) => {
    if (!(await mayReplace(stored, note))) return
    const { saved } = await save({ id, businessPartnerType: partner.type, note })
    // After an error the note stays open, so that the user can try again.
    if (saved) onClose()
  }
  return (
    <TextEditDialog
      open={open}
      title={t('COMMON.NOTE')}
      value={stored}
      onClose={onClose}
      onConfirm={mayEdit ? saveNote : undefined}
    />
  )
}
