import { documentKinds } from '../documentKinds.ts'
import { listParams, membersOf } from '../notation.ts'

const activities = ['task', 'checkList', 'callMemo', 'note', 'appointment', 'ticket'] as const
const papers = ['visitationReport', 'letter', 'document', 'eMail'] as const

/** The kinds of records that can belong to a customer, a supplier or a project. */
export const filedKinds = [
  ...activities,
  ...papers,
  'project',
  ...documentKinds,
  'inboundInvoice',
  'travelExpenses',
] as const

/** The kinds of records whose comments can mention users. */
export const mentionedKinds = [
  ...activities,
  'salesOpportunities',
  ...papers,
  ...documentKinds,
  'inboundInvoice',
  'productionContract',
  'customer',
  'supplier',
  'project',
  'article',
] as const

/** History events, chronology, notifications and mentions. */
export const history = {
  createEvent: {
    type: 'CreateEvent',
    fields: {
      id: 'id',
      creationDate: 'creationDate',
      objectType: 'objectType',
      objectId: 'objectId',
      userId: 'userCode',
      user: ['user', 'user'],
    },
  },
  changeEvent: {
    type: 'ChangeEvent',
    fields: {
      id: 'id',
      creationDate: 'creationDate',
      objectType: 'objectType',
      objectId: 'objectId',
      userId: 'userCode',
      user: ['user', 'user'],
      changes: ['changes', 'changeEventChangeInfo'],
    },
  },
  changeEventChangeInfo: {
    type: 'ChangeEventChangeInfo',
    fields: {
      propertyName: 'propertyName',
      oldValue: 'oldValue',
      newValue: 'newValue',
    },
  },
  chronoFileItem: {
    type: 'ChronoFileItem',
    query: 'getFilesChronologically',
    paged: true,
    params: listParams,
    fields: {
      primaryKey: 'primaryKey',
      objectType: 'objectType',
      sdObjMemberCode: 'sdObjMemberCode',
      sdObjType: 'sdObjType',
      projectCode: 'projectCode',
      objGrCode: 'objGrCode',
      dateTime: 'dateTime',
      fileItem: ['fileItem', filedKinds],
      contactCode: 'contactCode',
      project: ['project', 'project'],
    },
  },
  notification: {
    type: 'Notification',
    query: 'getNotifications',
    paged: true,
    params: listParams,
    fields: {
      notificationType: 'notificationType',
      parentObjectType: 'parentObjectType',
      parentObjectId: 'parentObjectId',
      parentObjectCode: 'parentObjectCode',
      updateTime: 'updateTime',
      insertTime: 'insertTime',
      ownerUserCode: 'ownerUserCode',
      fromUserCode: 'fromUserCode',
      isRead: 'isRead',
      ownerUser: ['ownerUser', 'user'],
      fromUser: ['fromUser', 'user'],
      id: 'id',
      objectType: 'objectType',
      objectId: 'objectId',
      objectCode: 'objectCode',
      object: ['object', ['mention', 'saveSendMailJob']],
    },
  },
  childItemCreated: {
    type: 'ChildItemCreated',
    fields: {
      id: 'id',
      creationDate: 'creationDate',
      objectType: 'objectType',
      objectId: 'objectId',
      userId: 'userCode',
      user: ['user', 'user'],
      childObjectCode: 'childObjectCode',
      childObjectId: 'childObjectId',
      childObjectType: 'childObjectType',
      data: ['data', ['salesOpportunityRating']],
    },
  },
  mention: {
    type: 'Mention',
    fields: {
      id: 'id',
      updateTime: 'updateTime',
      insertTime: 'insertTime',
      fromUserCode: 'fromUserCode',
      toUserCode: 'toUserCode',
      objectType: 'objectType',
      objectCode: 'objectCode',
      objectId: 'objectId',
      parentObjectCode: 'parentObjectCode',
      parentObjectId: 'parentObjectId',
      parentObjectType: 'parentObjectType',
      object: ['object', ['commentEvent', ...mentionedKinds]],
      parentObject: ['parentObject', ['commentEvent', ...mentionedKinds]],
    },
  },
  commentEvent: {
    type: 'CommentEvent',
    upsert: 'addComment',
    upsertParams: { codeOrId: 'String!', objectType: 'ObjectType!', comment: 'String!', replyTo: 'ID' },
    fields: {
      id: 'id',
      creationDate: 'creationDate',
      objectType: 'objectType',
      objectId: 'objectId',
      userId: 'userCode',
      user: ['user', 'user'],
      text: 'text',
      childs: ['childs', 'commentEvent'],
    },
  },
  chronoFileItemUnion: {
    type: 'ChronoFileItemUnion',
    kind: 'union',
    fields: membersOf(filedKinds),
  },
  notificationUnion: {
    type: 'NotificationUnion',
    kind: 'union',
    fields: {
      mention: ['mention', 'mention'],
      saveSendMailJob: ['saveSendMailJob', 'saveSendMailJob'],
    },
  },
  mentionUnion: {
    type: 'MentionUnion',
    kind: 'union',
    fields: membersOf(['commentEvent', ...mentionedKinds]),
  },
  event: {
    type: 'Event',
    kind: 'union',
    query: 'getEvents',
    paged: true,
    params: { objectType: 'ObjectType!', objectId: 'String!', querySize: 'Int', queryPage: 'Int' },
    upsert: 'getEvents',
    upsertParams: { objectType: 'ObjectType!', objectId: 'String!', querySize: 'Int', queryPage: 'Int' },
    fields: {
      createEvent: ['createEvent', 'createEvent'],
      commentEvent: ['commentEvent', 'commentEvent'],
      changeEvent: ['changeEvent', 'changeEvent'],
      childItemCreated: ['childItemCreated', 'childItemCreated'],
    },
  },
  childItemCreatedObject: {
    type: 'ChildItemCreatedObject',
    kind: 'union',
    fields: {
      salesOpportunityRating: ['salesOpportunityRating', 'salesOpportunityRating'],
    },
  },
} as const
