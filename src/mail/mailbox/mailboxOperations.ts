/*
 * Builds the GraphQL mutations that change one mail in a linked mailbox, each addressed by
 * mailbox, folder and mail id. They all alias their field to `answer`, so a sender can read the
 * result the same way whichever document it sent. The two that file a mail select the stored
 * record, while the four built by `simple` have no selection.
 */
import { gql } from '@apollo/client'
import { buildFieldSelection } from '../../data/save.ts'
import { filedMailFields } from './mailboxContent.ts'

const filed = buildFieldSelection('mailboxContent', filedMailFields)

export const ASSIGN = gql`
  mutation assignMail(
    $mailboxId: String!
    $mailFolderId: String!
    $mailId: String!
    $businessPartnerId: Int
    $businessPartnerType: SdObjType
    $contactId: Int
    $projectId: Int
  ) {
    answer: assignMail(
      mailboxId: $mailboxId
      mailId: $mailId
      mailFolderId: $mailFolderId
      sdObjMemberCode: $businessPartnerId
      sdObjType: $businessPartnerType
      apCode: $contactId
      projektCode: $projectId
    ) { ${filed} }
  }
`
export const ASSIGN_TO_OBJECT = gql`
  mutation AssignMailToObject(
    $mailboxId: String!
    $mailFolderId: String!
    $mailId: String!
    $objectType: ObjectType!
    $objectKey: PrimaryKey!
  ) {
    answer: assignMailToObject(
      mailboxId: $mailboxId
      mailFolderId: $mailFolderId
      mailId: $mailId
      objectType: $objectType
      objectKey: $objectKey
    ) { ${filed} }
  }
`
export const CONVERT_TO_FILE = gql`
  mutation ConvertMailToTempfile($mailboxId: String!, $mailFolderId: String!, $mailId: String!) {
    answer: convertMailToTempfile(mailboxId: $mailboxId, mailFolderId: $mailFolderId, mailId: $mailId) {
      id
      fileName: dateiname
    }
  }
`
/**
 * `more` is pasted into the argument list as GraphQL text, so it has to be a complete argument
 * such as `readState: true`. Without a selection the field must return a scalar; the manager only
 * tests whether that is truthy.
 */
const simple = (operation: string, field: string, more = '') => gql`
  mutation ${operation}($mailboxId: String!, $mailId: String!, $mailFolderId: String!) {
    answer: ${field}(mailboxId: $mailboxId, mailId: $mailId, mailFolderId: $mailFolderId ${more})
  }
`
export const DELETE = simple('DeleteMail', 'deleteMail')
export const IGNORE = simple('ignoreMail', 'ignoreMail')
export const UNIGNORE = simple('UnignoreMail', 'unignoreMail')
export const MARK_READ = simple('MarkMailRead', 'setMailState', 'readState: true')
