import type { DocumentNode } from '@apollo/client'
import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { useApolloClient } from '@apollo/client/react'
import { DateTime } from 'luxon'
import { createContext, useMemo, useState } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { isPassing } from '../../data/apiClient.tsx'
import type { MailAssignStatus } from '../../data/enums.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRequest } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { t } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { createOpenEntries, type OpenEntries } from '../../ui/fields/openEntry.ts'
import { useIsMeant } from '../../ui/layers/doubleClicks.ts'
import { type Choice, type Choices, chooseContact, chooseProject, followMails } from './choices.ts'
import type { SelectedMailboxFolder } from './folders.ts'
import {
  assignedStatuses,
  companyOf,
  companyType,
  filedMailFields,
  isContactPerson,
  type MailboxContent,
  type MailProject,
  type Sender,
} from './mailboxContent.ts'
import { ASSIGN, ASSIGN_TO_OBJECT, CONVERT_TO_FILE, DELETE, IGNORE, MARK_READ, UNIGNORE } from './mailboxOperations.ts'

type Mails = readonly (MailboxContent | null)[]
type Selected = readonly MailboxContent[]
type MailAction = 'assign' | 'ignore' | 'undo' | 'delete'

export type MailboxContentManager = ReturnType<typeof useMailboxContentManager>

const ManagerContext = createContext<MailboxContentManager | undefined>(undefined)
export const MailboxContentManagerContextProvider = ManagerContext

export const useMailboxContentManagerContext = () =>
  useRequired(
    ManagerContext,
    'useMailboxContentManagerContext must be used within a <MailboxContentManagerContextProvider>',
  )

/** The mails of a folder with their selected contacts and projects, and the actions on them. */
export function useMailboxContentManager(
  loaded: Mails,
  folder: SelectedMailboxFolder | null,
  onRead: (folder: SelectedMailboxFolder) => void,
  /** Called when the status of a mail has changed; without a status when it was deleted. */
  onDone: (mail: MailboxContent, status?: MailAssignStatus | null) => void,
) {
  const { mails, keepAnswer } = useAnswers(loaded)
  const { choices, choose } = useChoices(mails)
  const { run, runEach, isRunning, underWay } = useOperations()
  const isMeant = useIsMeant(mails, areInPlace)
  const tellDone = useTellDone()
  const [saveTicket] = useDataMutation({ entity: 'ticket', responseData: { id: null } })
  const client = useApolloClient()
  const read = useReadRecords()
  const [removed] = useState(() => new Set<string>())
  const [openEntries] = useState(() => new Map<string, OpenEntries>())
  const latest = useLatest(choices)

  return useMemo(() => {
    const choiceOf = ({ id }: Pick<MailboxContent, 'id'>) => choices[id] ?? nothing
    const isNew = ({ assignStatus }: MailboxContent) => assignStatus === 'NOT_YET_ASSIGNED'
    const openEntriesOf = ({ id }: Pick<MailboxContent, 'id'>) => {
      const entries = openEntries.get(id) ?? createOpenEntries()
      openEntries.set(id, entries)
      return entries
    }
    const canAssign = (mail: MailboxContent) => isNew(mail) && !!choiceOf(mail).contact
    const isIgnored = ({ assignStatus }: MailboxContent) => assignStatus === 'ITEM_IGNORED'

    /** Uses the folder from which the mail was loaded, even if another one is open by now. */
    const send = async <Answer,>(
      mutation: DocumentNode,
      { id: mailId }: MailboxContent,
      more?: object,
      onTold?: (notice: number) => void,
    ) => {
      const place = { mailboxId: folder?.mailbox, mailFolderId: folder?.folder, mailId }
      const { data } = await client.mutate<{ answer: Answer }>({
        mutation,
        variables: { ...place, ...more },
        context: {
          // Filing takes long and would delay other requests in a batch.
          batch: ![ASSIGN, ASSIGN_TO_OBJECT, CONVERT_TO_FILE].includes(mutation),
          // Happens automatically, so a failure shows no message.
          background: mutation === MARK_READ,
          tellsRefusals: true,
          onTold,
        },
      })
      return data!.answer
    }
    /**
     * Sends a change. If its answer was lost, looks whether the mail has one of these statuses by now; without statuses,
     * whether it is gone.
     */
    const sendOnce = async (
      mutation: DocumentNode,
      mail: MailboxContent,
      statuses: readonly MailAssignStatus[] | null,
      more?: object,
    ) => {
      const messages: number[] = []
      try {
        return await send<Partial<MailboxContent>>(mutation, mail, more, (key) => messages.push(key))
      } catch (error) {
        if (!isPassing(error)) throw error
        const found = await read(mailsAround(mail, folder, statuses), WHOLE_LIST).catch(() => undefined)
        const stored = found?.find(({ id }) => id === mail.id)
        const isDone = found && (statuses ? stored : !stored)
        if (!isDone) throw error
        for (const key of messages) closeNotice(key)
        return stored ?? {}
      }
    }
    const settle = (mail: MailboxContent, answer: Partial<MailboxContent>) => {
      keepAnswer(mail, answer)
      onDone(mail, answer.assignStatus)
    }
    const file = async (mail: MailboxContent) => {
      const { contact, project } = latest.current[mail.id] ?? nothing
      const company = companyOf(contact)
      const filed = await sendOnce(ASSIGN, mail, assignedStatuses, {
        businessPartnerId: company?.id ?? null,
        businessPartnerType: company && companyType(company),
        contactId: isContactPerson(contact) ? contact!.id : null,
        projectId: project?.id ?? null,
      })
      settle(mail, filed)
    }
    const unignore = (mails: Selected) =>
      runEach('undo', mails, async (mail) => {
        if (await sendOnce(UNIGNORE, mail, ['NOT_YET_ASSIGNED'])) settle(mail, { assignStatus: 'NOT_YET_ASSIGNED' })
      })
    return {
      mails,
      isRunning,
      /** The action that the server is working on for one of the mails. */
      actionOn: (mails: Selected) => mails.map(({ id }) => underWay.get(id)).find(Boolean),
      choiceOf,
      /** The names that the user has typed for a mail and that are not found yet. Until then it is not filed. */
      openEntriesOf,
      onContactChange: (mail: MailboxContent, contact: Sender | null) =>
        choose(mail, (old) => chooseContact(old, contact)),
      onProjectChange: (mail: MailboxContent, project: MailProject | null) =>
        choose(mail, (old) => chooseProject(old, project)),

      canAssign: all(canAssign),
      canAssignToTicket: (mails: Selected) => mails.length === 1 && canAssign(mails[0]!),
      canIgnore: all(isNew),
      canReset: all(isIgnored),
      canDelete: all(({ assignStatus }) => assignStatus !== 'ALREADY_ASSIGNED'),

      assign: async (mails: Selected) => {
        if (!isMeant()) return
        for (const mail of mails) if (!(await openEntriesOf(mail).settle())) return
        const filed: MailboxContent[] = []
        await runEach('assign', mails, async (mail) => {
          await file(mail)
          filed.push(mail)
        })
        if (filed.length) tellDone('ALREADY_ASSIGNED', filed)
      },
      ignore: async (mails: Selected) => {
        if (!isMeant()) return
        const ignored: MailboxContent[] = []
        await runEach('ignore', mails, async (mail) => {
          if (!(await sendOnce(IGNORE, mail, ['ITEM_IGNORED']))) return
          settle(mail, { assignStatus: 'ITEM_IGNORED' })
          ignored.push(mail)
        })
        if (ignored.length) tellDone('ITEM_IGNORED', ignored, () => void unignore(ignored))
      },
      reset: async (mails: Selected) => {
        if (isMeant()) await unignore(mails)
      },
      markRead: async (mail: MailboxContent) => {
        if (removed.has(mail.id)) return
        const isRead = !!(await send(MARK_READ, mail))
        keepAnswer(mail, { isRead })
        if (isRead && folder) onRead(folder)
      },
      remove: (mails: Selected) =>
        runEach('delete', mails, async (mail) => {
          await sendOnce(DELETE, mail, null)
          removed.add(mail.id)
          onDone(mail)
        }),
      /** Adds the mail to the files of a ticket. It counts as filed only after that has succeeded. */
      assignToTicket: async (mail: MailboxContent, ticketId: number | string) => {
        const file = await send<{ id: string; fileName: string }>(CONVERT_TO_FILE, mail)
        const attachements = { add: [{ tempFileId: file.id, name: file.fileName }] }
        const { failed } = await saveTicket({ id: ticketId }, { relations: { attachements } })
        if (failed) throw failed.error
        const target = { objectType: 'TICKET', objectKey: ticketId }
        const [result] = await run([sendOnce(ASSIGN_TO_OBJECT, mail, assignedStatuses, target)])
        if (result?.status === 'rejected') throw result.reason
        settle(mail, result!.value!)
      },
    }
  }, [
    mails,
    choices,
    openEntries,
    latest,
    choose,
    client,
    folder,
    isMeant,
    isRunning,
    keepAnswer,
    onRead,
    onDone,
    read,
    removed,
    run,
    runEach,
    saveTicket,
    tellDone,
    underWay,
  ])
}

/** Requests the mails of the same days that have one of these statuses. The server cannot find a mail by its id. */
const mailsAround = (
  { date }: MailboxContent,
  folder: SelectedMailboxFolder | null,
  filterStatus: readonly MailAssignStatus[] | null,
): AnyRequest => {
  const day = DateTime.fromISO(date ?? '')
  return {
    untyped: true,
    entity: 'mailboxContent',
    data: filedMailFields,
    vars: {
      mailboxId: folder?.mailbox,
      folderId: folder?.folder,
      filterStatus,
      // The server's day can differ from the browser's.
      dateFrom: day.minus({ days: 1 }).toISODate(),
      dateTo: day.plus({ days: 1 }).toISODate(),
    },
    background: true,
  }
}

const nothing: Choice = { contact: null, project: null }

/** An action on several mails needs at least one, and all must support it. */
const all = (isPossible: (mail: MailboxContent) => boolean) => (mails: Selected) =>
  mails.length > 0 && mails.every(isPossible)

/** Applies the results of actions to the mails until the list has reloaded. */
function useAnswers(loaded: Mails) {
  const latest = useLatest(loaded)
  const [answers, setAnswers] = useState<ReadonlyMap<string, { to: MailboxContent; changes: object }>>(new Map())
  const mails = useMemo(
    () =>
      loaded.map((mail) => {
        const answer = mail && answers.get(mail.id)
        return answer?.to === mail ? { ...mail!, ...answer!.changes } : mail
      }),
    [loaded, answers],
  )
  const [keepAnswer] = useState(() => ({ id }: MailboxContent, changes: Partial<MailboxContent>) => {
    const to = latest.current.find((mail) => mail?.id === id)
    if (!to) return
    setAnswers((before) => {
      const last = before.get(id)
      return new Map(before).set(id, { to, changes: { ...(last?.to === to && last.changes), ...changes } })
    })
  })
  return { mails, keepAnswer }
}

/** Whether no mail has changed or disappeared, so that each is still where the user has seen it. */
const areInPlace = (before: Mails, mails: Mails) => {
  const now = new Map(mails.map((mail) => [mail?.id, mail?.assignStatus]))
  return !mails.length || before.every((mail) => !mail || now.get(mail.id) === mail.assignStatus)
}

/** Tells which mails were assigned or ignored, because they disappear from the list. */
function useTellDone() {
  const [tell] = useState(() => {
    const last: Partial<Record<MailAssignStatus, number>> = {}
    return (status: 'ALREADY_ASSIGNED' | 'ITEM_IGNORED', mails: Selected, undo?: () => void) => {
      const earlier = last[status]
      if (earlier !== undefined) closeNotice(earlier)
      const what = mails.length > 1 ? mails.length : mails[0]!.title || mails[0]!.from
      last[status] = notify({
        text: `${t(`MAIL_ASSIGN_STATUS.${status}`)}: ${what}`,
        action:
          undo &&
          ((key) => (
            <BaseActionButton
              title={t('LIST.MAILBOXCONTENT.ACTION.UNDO')}
              onClick={() => {
                closeNotice(key)
                undo()
              }}
            />
          )),
      })
    }
  })
  return tell
}

function useChoices(mails: Mails) {
  const [{ followed, choices }, set] = useState<{ followed?: Mails; choices: Choices }>({ choices: {} })
  if (followed !== mails) set({ followed: mails, choices: followMails(choices, mails) })
  const [choose] = useState(() => ({ id }: MailboxContent, change: (choice: Choice) => Choice) => {
    set((old) => {
      const choice = old.choices[id]
      return choice ? { ...old, choices: { ...old.choices, [id]: change(choice) } } : old
    })
  })
  return { choices, choose }
}

/** Sends one request per mail, so that a failure does not affect the others. The list reloads in any case. */
function useOperations() {
  const { change } = useEntityEventsContext()
  const [running, setRunning] = useState(0)
  const run = useMemo(
    () =>
      async <Answer,>(work: Promise<Answer>[]) => {
        setRunning((count) => count + 1)
        const results = await change(Promise.allSettled(work), () => ({ type: 'upsert', entity: 'mailboxContent' }))
        setRunning((count) => count - 1)
        const refusal = results.find((result) => result.status === 'rejected')?.reason
        if (CombinedGraphQLErrors.is(refusal)) notify({ text: refusal.errors[0]!.message, variant: 'error' })
        return results
      },
    [change],
  )
  const [underWay, setUnderWay] = useState<ReadonlyMap<string, MailAction>>(new Map())
  const [working] = useState(() => new Map<string, MailAction>())
  /** Skips mails that are still being processed: a second click would file them twice. */
  const runEach = useMemo(
    () => (action: MailAction, mails: Selected, work: (mail: MailboxContent) => Promise<void>) => {
      const show = () => setUnderWay(new Map(working))
      const waiting = mails.filter(({ id }) => !working.has(id))
      for (const { id } of waiting) working.set(id, action)
      show()
      return run(
        waiting.map((mail) =>
          work(mail).finally(() => {
            working.delete(mail.id)
            show()
          }),
        ),
      )
    },
    [run, working],
  )
  return { run, runEach, isRunning: running > 0, underWay }
}
