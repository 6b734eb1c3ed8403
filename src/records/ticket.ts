import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import { isHtmlEmpty } from '../lib/text.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'

const linked = { id: null } as const

export const ticketRecord = defineRecord({
  entity: 'ticket',
  together: { ...partnerWithContact, ...projectWithStep },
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
    contract: {
      with: { position: linked, serviceContract: linked },
      set: (contract, _previous, { values }) => ({
        bZObjMemberId: contract?.id ?? 0,
        bZObjType: 'AUFTRAG',
        position: null,
        ...(contract && values.serviceContract && { serviceContract: null }),
      }),
    },
    serviceContract: {
      with: { position: linked, contract: linked },
      set: (serviceContract, _previous, { values }) => ({
        position: null,
        ...(serviceContract && values.contract && { contract: null }),
      }),
    },
    businessPartner: {
      with: { contract: linked, serviceContract: linked },
      set: () => ({ contract: null, serviceContract: null }),
    },
  },
})

/** The rules for companies that require a solution before a ticket is done. */
export const strictTicketRecord = {
  ...ticketRecord,
  ...defineRecord({
    entity: 'ticket',
    checks: {
      solutionText: {
        of: { status1: null, solutionText: null },
        isWrong: ({ status1, solutionText }) => status1 === 'ERLEDIGT' && isHtmlEmpty(solutionText),
        message: 'ERROR.ENTER_SOLUTION_IF_STATUS_IS_DONE',
        elsewhere: 'TICKET_STATUS_PICKER.PREVENT_MESSAGE',
      },
    },
  }),
}

export const useTicketRecord = () =>
  useSetting(SettingsCatalogue.isTicketSolutionRequiered()).value ? strictTicketRecord : ticketRecord
