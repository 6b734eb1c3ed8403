import { DateTime } from 'luxon'
import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { isHtmlEmpty } from '../../lib/text.ts'
import { EntityForm } from '../../masks/EntityForm.tsx'
import { withRecord } from '../../masks/formScreen.tsx'
import { defineForm } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { asHtml, markedAsHtml } from '../../ui/richText/emailHtml.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { checkListChanges } from './checkList.ts'
import { TicketActions } from './TicketActions.tsx'
import { TicketTab } from './TicketTab.tsx'
import { ticketFields } from './ticketFields.ts'

const isDone = ({ status1 }: FormValues) => status1 === 'ERLEDIGT'

const ticketForm = defineForm({
  entity: 'ticket',
  fields: ticketFields,
  attachments: 'attachmentList',
  title: () => t('COMMON.TICKET'),
  subTitle: ({ id, number, title }) => [id && number, title].filter(Boolean).join(' | '),
  read: ({ problemDescription, attachmentList, ...ticket }) => ({
    ...ticket,
    problemDescription: asHtml(problemDescription ?? ''),
    attachmentList: attachmentList?.map((file: FormValues) => ({
      ...file,
      fileName: file.displayName ?? file.fileName,
      date: file.lastModificationDate,
    })),
  }),
  useDefaults: () => {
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
  idLinks: {
    businessPartner: { to: 'businessPartnerId', empty: 0, type: { to: 'businessPartnerType', empty: 'KUNDE' } },
    ticketKind: { to: 'ticketKindId', empty: 0 },
    ticketCategory1: { to: 'category1Id', empty: 0 },
    ticketCategory2: { to: 'category2Id', empty: 0 },
    editor1: { to: 'editor1Id', empty: 0 },
    editor2: { to: 'editor2Id', empty: 0 },
    position: { to: 'positionId', empty: 0 },
    serviceContract: { to: 'serviceObjectId', empty: 0 },
  },
  effects: {
    // A ticket belongs either to an order or to a service contract. Its position belongs to that document.
    contract: (contract, _previous, { values }) => ({
      bZObjMemberId: contract?.id ?? 0,
      bZObjType: 'AUFTRAG',
      position: null,
      ...(contract && values.serviceContract && { serviceContract: null }),
    }),
    serviceContract: (serviceContract, _previous, { values }) => ({
      position: null,
      ...(serviceContract && values.contract && { contract: null }),
    }),
    businessPartner: () => ({ contract: null, serviceContract: null }),
  },
  input: ({ problemDescription, ...ticket }) => ({
    ...ticket,
    ...(problemDescription !== undefined && { problemDescription: markedAsHtml(problemDescription ?? '') }),
  }),
  relations: ({ values, stored }) => ({ checklistMarks: checkListChanges(values.checklist, stored.checklist) }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: TicketTab }, 'attachments'],
  Actions: TicketActions,
})

/** The form for companies that require a solution before a ticket is done. */
const strictForm: typeof ticketForm = {
  ...ticketForm,
  check: (values: FormValues) => ({
    solutionText: isDone(values) && isHtmlEmpty(values.solutionText) && t('ERROR.ENTER_SOLUTION_IF_STATUS_IS_DONE'),
  }),
}

export const TicketMask = withRecord(
  () => ticketForm,
  function Ticket(props: MaskProps) {
    const { value: needsSolution } = useSetting(SettingsCatalogue.isTicketSolutionRequiered())
    return <EntityForm form={needsSolution ? strictForm : ticketForm} {...props} />
  },
)
