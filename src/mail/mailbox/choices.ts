import {
  companyOf,
  companyType,
  type MailboxContent,
  type MailProject,
  type Sender,
  suggestedSenders,
} from './mailboxContent.ts'

/** The contact and the project that a mail will be filed under. */
export interface Choice {
  contact: Sender | null
  project: MailProject | null
}
/** Keyed by the id of the mail. */
export type Choices = Readonly<Record<string, Choice>>

/** Preselects a contact and a project only if there is exactly one suggestion. */
export function pickDefaultAssignment(mail: Pick<MailboxContent, 'possibleSenders' | 'possibleProjects'>): Choice {
  const senders = suggestedSenders(mail)
  const projects = mail.possibleProjects ?? []
  const project = projects.length === 1 ? projects[0]! : null
  // With several possible senders, the project's customer is not used either.
  const contact = senders.length === 1 ? senders[0]! : senders.length ? null : project?.customer
  return { contact: contact ?? null, project }
}

/** Keeps the choices of all listed mails and adds defaults for new ones. */
export const followMails = (choices: Choices, mails: readonly (MailboxContent | null)[]): Choices =>
  Object.fromEntries(
    mails.flatMap((mail) => (mail ? [[mail.id, choices[mail.id] ?? pickDefaultAssignment(mail)]] : [])),
  )

/** Selecting a project also selects its customer, unless there is already a contact. */
export const chooseProject = ({ contact }: Choice, project: MailProject | null): Choice => ({
  contact: contact ?? project?.customer ?? null,
  project,
})

/** Another customer does not take over the project of the first one. A supplier can work for any project. */
export function chooseContact({ project }: Choice, contact: Sender | null): Choice {
  const company = companyOf(contact)
  const owner = project?.customer
  const isForeign = owner && company && companyType(company) === 'KUNDE' && owner.id !== company.id
  return { contact, project: isForeign ? null : project }
}
