/*
 * Turns contacts, companies and projects into short labels that are cut off if too long, with the
 * text in the tooltip. A missing contact or project renders nothing, so cells can pass on optional
 * data unchecked.
 */
import { useT } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import css from './mailbox.module.css'
import { companyOf, isContactPerson, type MailProject, type Sender } from './mailboxContent.ts'

/**
 * A person Anna at Muster GmbH becomes "Anna | Muster GmbH". Without a known company, filter drops
 * the gap and only "Anna" remains.
 */
export const contactLabelText = (contact: Sender | null | undefined): string =>
  isContactPerson(contact)
    ? [contact!.displayName, companyOf(contact)?.name].filter(Boolean).join(' | ')
    : (contact?.name ?? '')

/** The name of a contact with their company, or of a company. */
export function ContactLabel({ contact }: { contact: Sender | null | undefined }) {
  if (!contact) return null
  const company = isContactPerson(contact) && companyOf(contact)?.name
  return (
    <span className={text.ellipsis} title={contactLabelText(contact)}>
      {isContactPerson(contact) ? contact.displayName : contact.name}
      {company && <span className={text.muted}>{` | ${company}`}</span>}
    </span>
  )
}

/**
 * The number appears only together with a name, as in "12 | Halle 3".
 */
export function ProjectLabel({ project }: { project: MailProject | null | undefined }) {
  if (!project) return null
  const { number, name } = project
  return (
    <span className={text.ellipsis} title={name}>
      {number && name && <span className={text.muted}>{`${number} | `}</span>}
      {name}
    </span>
  )
}

/** The number of suggestions to choose from. */
export function SuggestionsHint({ count }: { count: number }) {
  const t = useT()
  return <span className={css.found}>{t('ASSIGN_INCOMING_EMAILS.SUGGESTIONS_FOUND', { count })}</span>
}
