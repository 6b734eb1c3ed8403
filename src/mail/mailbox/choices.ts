import { type MailboxContent, type MailProject, type Sender, suggestedSenders } from './mailboxContent.ts'

/** To whom and to which project a mail is to be filed. */
export interface Choice {
  contact: Sender | null
  project: MailProject | null
}
/** By the ids of the mails. */
export type Choices = Readonly<Record<string, Choice>>

/** Only what leaves no doubt is chosen beforehand. */
export function pickDefaultAssignment(mail: Pick<MailboxContent, 'possibleSenders' | 'possibleProjects'>): Choice {
  const senders = suggestedSenders(mail)
  const projects = mail.possibleProjects ?? []
  const project = projects.length === 1 ? projects[0]! : null
  // Several senders in question are a doubt that no project can clear.
  const contact = senders.length === 1 ? senders[0]! : senders.length ? null : project?.customer
  return { contact: contact ?? null, project }
}

/** What somebody has chosen stays for as long as the mail is listed, and so does what a new mail begins with. */
export const followMails = (choices: Choices, mails: readonly (MailboxContent | null)[]): Choices =>
  Object.fromEntries(
    mails.flatMap((mail) => (mail ? [[mail.id, choices[mail.id] ?? pickDefaultAssignment(mail)]] : [])),
  )

/** A project also says whose it is, where nobody has been chosen yet. */
export const chooseProject = ({ contact }: Choice, project: MailProject | null): Choice => ({
  contact: contact ?? project?.customer ?? null,
  project,
})
