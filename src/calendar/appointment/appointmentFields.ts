import { attachment } from '../../masks/files/attachments.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { partnerWithContact, projectWithStep } from '../../masks/record/linkedRecords.ts'
import { attendeeFields, attendingContactFields } from '../../records/attendees.ts'

export const appointmentFields = {
  id: null,
  parentId: null,
  userId: null,
  user: { id: null, displayName: null },
  title: null,
  city: null,
  privat: null,
  note: null,
  startDate: null,
  endDate: null,
  fromAbsolute: null,
  toAbsolute: null,
  isWholeDay: null,
  remind: null,
  remindDate: null,
  isRealAppointment: null,
  exchangeMeeting: null,
  meetingUrl: null,
  ...partnerWithContact,
  contact: attendingContactFields,
  ...projectWithStep,
  projectProcessDuration: null,
  topicMarkList: [{ id: null, name: null }],
  appointmentState: { id: null, name: null },
  colorId: null,
  contract: { id: null, note: null, contractNumber: null },
  contractId: null,
  deliveryNote: { id: null, note: null, number: null },
  deliveryNoteId: null,
  appointmentAttendeeList: [attendeeFields],
  attachmentList: [attachment],
} as const

export const {
  Field,
  DateField,
  CheckField,
  PickerField,
  BusinessPartnerPickerField,
  ContactPickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
  TitleField,
  TopicPickerField,
} = fieldsOf(appointmentFields)
