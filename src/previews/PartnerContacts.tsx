/*
 * Lists the current contacts of a customer or supplier with a call button beside each name. The
 * partner comes from the mask, its name from the form, and the contacts from a live query sorted
 * by name. A click hands partner and contact together to the call function.
 */
import { Phone } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useDataProvider } from '../data/useDataProvider.ts'
import { useT } from '../i18n/texts.ts'
import { useMask } from '../masks/mask.tsx'
import { useCall } from '../ui/call/useCall.ts'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import text from '../ui/text.module.css'
import css from './previews.module.css'

/** Who works at the shown customer or supplier, each a click away from being called. */
export function PartnerContacts() {
  const t = useT()
  const { entity, id, objectType } = useMask()
  const name: string | undefined = useWatch({ name: 'name' })
  const call = useCall()
  // The second argument is true as long as objectType is missing, when the filter would have no
  // partner type to match.
  const { data } = useDataProvider(
    {
      live: true,
      entity: 'contact',
      operationName: 'GetContactsOfPreview',
      data: { id: null, displayName: null, role: null, department: { id: null, name: null } },
      filter: [
        { businessPartnerType: { $eq: objectType } },
        { businessPartnerId: { $eq: id } },
        { layedOff: { $eq: false } },
      ],
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    !objectType,
  )
  const contacts = data.filter((contact) => contact !== null)
  // This exit has to stay below the hooks, because React needs them to run in the same order on
  // every render.
  if (!contacts.length || (entity !== 'customer' && entity !== 'supplier')) return null
  // An empty role falls through to the name of the department, because || skips empty text as well
  // as null.
  return (
    <section className={css.contacts} aria-label={t('FILE_CONTACTS.CONTACTS')}>
      <h5 className={`${text.caption} ${text.muted}`}>{t('FILE_CONTACTS.CONTACTS')}</h5>
      {contacts.map((contact) => (
        <div key={contact.id} className={css.contact}>
          <span className={text.ellipsis} title={contact.displayName}>
            {contact.displayName}
          </span>
          <span className={`${text.ellipsis} ${text.muted}`}>{contact.role || contact.department?.name}</span>
          <IconButtonWithTooltip
            icon={<Phone size={18} strokeWidth={1.75} aria-hidden />}
            tooltip={t('FILE_CONTACTS.CALL')}
            onClick={() => call({ partner: { entity, id: Number(id), name }, contact })}
          />
        </div>
      ))}
    </section>
  )
}
