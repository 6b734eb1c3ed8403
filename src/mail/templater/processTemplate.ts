/*
 * Has the server replace the text marks of a template with values of records.
 * `toTemplateVariables` derives the ids of these records from the form values of a mail, and the
 * function from `useProcessMailTemplate` sends them with the template as query variables. The
 * answer is reduced to a body and a list of files, neither of which is null.
 */
import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { useCallback } from 'react'
import type { FormValues } from '../../masks/record/values.ts'
import { recipientsOf } from '../form/storedRecipients.ts'

/** The records whose values replace the text marks. */
export interface TemplateVariables {
  customerId?: number
  supplierId?: number
  projectId?: number
  contactId?: number
  businessPartnerType?: 'KUNDE' | 'LIEFERANT'
  ticketId?: string
  emailContactIds?: string[]
  textFieldCustom?: { key: string; value: string }[]
}

/** The records that a mail is related to. Records from the opening screen take precedence. */
export function toTemplateVariables(mail: FormValues, given: TemplateVariables = {}): TemplateVariables {
  const { businessPartner, contact, project, toMailContacts, to } = mail
  const partner = businessPartner?.data
  // Any other type, even a missing one, counts as 'LIEFERANT'. This has no effect without a
  // partner.
  const type = businessPartner?.businessPartnerType === 'KUNDE' ? 'KUNDE' : 'LIEFERANT'
  // Recipients without an id, or with one that starts with `Email_`, are left out.
  const known = recipientsOf(toMailContacts, to).flatMap(({ id }) => (id && !id.startsWith('Email_') ? [id] : []))
  // A contact counts only together with a partner. Partner 5 of type 'KUNDE' with contact 9 gives
  // `customerId` 5, `contactId` 9 and `businessPartnerType` 'KUNDE'. `given` comes last so that it
  // overrides these.
  return {
    ...(partner && (type === 'KUNDE' ? { customerId: partner.id } : { supplierId: partner.id })),
    ...(partner && contact && { contactId: contact.id, businessPartnerType: type }),
    ...(project && { projectId: project.id }),
    emailContactIds: known,
    ...given,
  }
}

interface ProcessedTemplate {
  body: string
  /** Copies of the template's files for this mail. */
  files: { id: string; name: string; size: number }[]
}

/**
 * Passed on unchanged as the query variables, so each name must match one declared in `PROCESS`.
 */
type Request = TemplateVariables & {
  templateId?: string
  templateContent?: string
  createTemplateAttachments?: boolean
}

/** Asks the server to replace the text marks. Rejects on failure; the user has then seen a message. */
export function useProcessMailTemplate() {
  const client = useApolloClient()
  return useCallback(
    async (request: Request): Promise<ProcessedTemplate> => {
      // Bypasses the cache in both directions, so the same template is filled again with the
      // current values. Errors pass through to the caller.
      const { data } = await client.query<Answer>({ query: PROCESS, variables: request, fetchPolicy: 'no-cache' })
      const { body, createdAttachementTempfiles } = data?.getProcessedMailTemplateV2 ?? {}
      // An answer without a result becomes an empty body and no files. Only the pair \r\n turns
      // into a line break; a single \n stays.
      return { body: (body ?? '').replaceAll('\r\n', '<br>'), files: createdAttachementTempfiles ?? [] }
    },
    [client],
  )
}

interface Answer {
  getProcessedMailTemplateV2: {
    body: string | null
    createdAttachementTempfiles: ProcessedTemplate['files'] | null
  } | null
}

/**
 * The variables are nullable, so a request can leave out those it has no record for. The server's
 * arguments have other names: `$customerId`, for example, goes to `textFieldCustomerCode`.
 */
const PROCESS = gql`
  query GetProcessedMailTemplateV2(
    $templateId: ID
    $templateContent: String
    $customerId: Int
    $supplierId: Int
    $projectId: Int
    $contactId: Int
    $businessPartnerType: SdObjType
    $ticketId: ID
    $emailContactIds: [String]
    $textFieldCustom: [StringKeyValue]
    $createTemplateAttachments: Boolean
  ) {
    getProcessedMailTemplateV2(
      templateId: $templateId
      templateContent: $templateContent
      textFieldCustomerCode: $customerId
      textFieldSupplierCode: $supplierId
      textFieldProjectCode: $projectId
      textFieldApCode: $contactId
      textFieldApSdObjType: $businessPartnerType
      textFieldTicketId: $ticketId
      textFieldMailContactIds: $emailContactIds
      textFieldCustom: $textFieldCustom
      createTemplateAttachments: $createTemplateAttachments
    ) {
      body
      createdAttachementTempfiles {
        id
        name
        size
      }
    }
  }
`
