/*
 * Defines the ticket mask and opens it with one of two forms, which differ only in their record
 * definition. Everything else is shared through `common`: `read` shapes a ticket for the fields,
 * `useDefaults` fills a new one, and `input` and `relations` prepare what is saved. The checklist
 * goes through `relations` as a difference to the stored marks.
 */
import { DateTime } from 'luxon'
import { useState } from 'react'
import { writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { withRecord } from '../../masks/maskOf.tsx'
import { defineForm, type FormDefinition } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { strictTicketRecord, ticketRecord, useTicketRecord } from '../../records/ticket.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { checkListChanges } from './checkList.ts'
import { TicketActions } from './TicketActions.tsx'
import { TicketTab } from './TicketTab.tsx'
import { ticketFields } from './ticketFields.ts'

const common = {
  entity: 'ticket',
  fields: ticketFields,
  startsIn: 'title',
  attachments: 'attachmentList',
  // The number appears only once the ticket has an id, because a new one starts with number 0.
  // Number 1042 gives the word for ticket followed by "1042".
  title: ({ id, number }) => [t('COMMON.TICKET'), id && number].filter(Boolean).join(' '),
  subTitle: ({ title }) => title ?? '',
  // A missing description becomes an empty string. Attachments show `displayName` if there is one,
  // otherwise `fileName`, and a missing list stays undefined.
  read: ({ problemDescription, attachmentList, ...ticket }) => ({
    ...ticket,
    problemDescription: problemDescription ?? '',
    attachmentList: attachmentList?.map((file: FormValues) => ({
      ...file,
      fileName: file.displayName ?? file.fileName,
      date: file.lastModificationDate,
    })),
  }),
  useDefaults: () => {
    // The state initializer runs once, so the default date doesn't move when the mask renders
    // again. Opened at 14:37, it is 14:00.
    const [now] = useState(() => writeMoment(DateTime.now().startOf('hour')))
    return {
      number: 0,
      title: '',
      followUpDate: now,
      priority: 0,
      problemDescription: '',
      solutionText: '',
      status1: 'OFFEN',
      status2: 'OFFEN',
      timeRequired: 0,
      // The server requires null for empty values.
      ticketKind: null,
      ticketCategory1: null,
      ticketCategory2: null,
      editor1: null,
    }
  },
  // Null becomes an empty string, but undefined leaves the key out, so an absent description isn't
  // sent as an empty one.
  input: ({ problemDescription, ...ticket }) => ({
    ...ticket,
    ...(problemDescription !== undefined && { problemDescription: problemDescription ?? '' }),
  }),
  relations: ({ values, stored }) => ({ checklistMarks: checkListChanges(values.checklist, stored.checklist) }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: TicketTab }, 'attachments'],
  Actions: TicketActions,
} satisfies FormDefinition<'ticket'>

/**
 * Both forms are created once here, so switching between them never builds a new definition during
 * a render.
 */
const ticketForm = defineForm({ ...common, record: ticketRecord })
const strictForm = defineForm({ ...common, record: strictTicketRecord })

export const TicketMask = withRecord(
  () => ticketForm,
  function Ticket(props: MaskProps) {
    // Compares by identity: any record other than `strictTicketRecord` itself gets the normal
    // form.
    return <DefinedMask form={useTicketRecord() === strictTicketRecord ? strictForm : ticketForm} {...props} />
  },
)
