import { use } from 'react'
import { useFormContext } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { t } from '../../i18n/texts.ts'
import { addressesIn } from '../../lib/text.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import { isDraft, isOnItsWay } from '../../masks/email/EmailStatusBadge.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useSubmitState } from '../../masks/saving/useSubmitState.ts'
import { OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { ticketIn, unfilledMarks } from './outgoing.ts'
import { useWriting } from './writing.tsx'

/** Whether the mail cannot be sent: files or parts of the text are still loading, or it has already been sent. */
export function useMustStay() {
  const { isBlocked } = useSubmitState()
  const { isWriting } = useWriting()
  const { data = {} } = useMask()
  return isBlocked || isWriting || isOnItsWay(data)
}

/**
 * Saves the mail and asks the server to send it. Validation errors appear at their fields. If the server refuses, the
 * form stays open and the mail is a draft.
 */
export function useSendEmail() {
  const { kundennummer } = useUser()!
  const save = useSave()
  const { getValues, setError } = useFormContext()
  const marksOfDraft = useMarksOfDraft()
  const { whileSending } = useWriting()
  const { settle } = use(OpenEntriesContext)
  const [start] = useDataMutation({
    untyped: true,
    entity: 'saveSendMailJob',
    responseData: { id: null },
    wrapInput: false,
  })

  const read = useReadRecords()
  /** Returns the mail if the server has accepted it: its receivers must not get it twice. */
  const findSent = async (id: number) => {
    const data = { id: null, kind: null, saveSendMailJob: { id: null, errorMessages: null } }
    const [mail] = await read({ untyped: true, entity: 'eMail', data, filter: [{ id: { $eq: id } }] })
    const { saveSendMailJob: job } = mail ?? {}
    return mail && (!isDraft(mail) || (job && !job.errorMessages?.length)) ? mail : undefined
  }
  const startSending = async ({ id }: FormValues) => {
    const ticketId = ticketIn(getValues('filingMarks'), kundennummer)
    const { saved } = await start(
      {
        jobAction: 'SAVE_AND_SEND',
        mail: { code: id },
        senderMailAddress: getValues('from'),
        ...(ticketId && { attachToEntityType: 'Ticket', attachToEntityPK: ticketId }),
      },
      { find: () => findSent(id) },
    )
    return !!saved
  }
  return useOneAtATime(async () => {
    // A recipient may have been typed by name and not be found yet.
    if (!(await settle())) return
    const { subjectMarks = await marksOfDraft(getValues('subject')) } = getValues()
    const objections = objectionsTo({ ...getValues(), subjectMarks })
    for (const [field, message] of objections) setError(field, { type: 'custom', message })
    if (objections.length) return
    const finish = async (mail: FormValues) => {
      const isSent = await startSending(mail)
      if (isSent) notify({ text: t('EMAIL.STATUSES.sending') })
      return isSent
    }
    await whileSending(save({ finish }))
  })
}

/**
 * Reads the labels of text marks that the subject of a draft can contain. It is stored as plain text, so they are those
 * in the subjects of templates. Only labels such as "Projekt / Bezeichnung" count: users type single words themselves.
 */
function useMarksOfDraft() {
  const read = useReadRecords()
  const { during } = useWriting()
  return async (subject: string | null | undefined) => {
    if (!subject?.includes(' / ')) return []
    const request = { untyped: true, entity: 'eMailTemplate', data: { id: null, subject: null } } as const
    const templates = await during(read(request, WHOLE_LIST))
    return unfilledMarks(templates.map(({ subject }) => subject).join()).filter((label) => label.includes(' / '))
  }
}

function objectionsTo(mail: FormValues) {
  const { from, to, subject, subjectMarks, bodyHtml } = mail
  const marks = unfilledMarks(bodyHtml ?? '')
  const inSubject = subjectMarks.filter((label: string) => subject?.includes(label))
  const objections: (readonly [field: string, message: string | false])[] = [
    ['from', !from && t('ERROR.NO_EMAIL_SENDER')],
    ['toMailContacts', !to && t('ERROR.MIN_ONE_RECIPIENT')],
    ...(['to', 'cc', 'bcc'] as const).map((field) => {
      // The record of a contact can contain any text.
      const email = addressesIn(mail[field]).find((address) => !address.includes('@'))
      return [`${field}MailContacts`, !!email && t('ERROR.INVALID_EMAIL_ADDRESS', { email })] as const
    }),
    ['subject', inSubject.length > 0 && t('ERROR.UNFILLED_TEXTMARKS', { marks: inSubject.join(', ') })],
    ['bodyHtml', marks.length > 0 && t('ERROR.UNFILLED_TEXTMARKS', { marks: marks.join(', ') })],
  ]
  return objections.flatMap(([field, message]) => (message ? [[field, message] as const] : []))
}
