/*
 * Lays out the form section that ties an appointment to a company, contact, topics, project,
 * process and contract or delivery note. Each field binds to the form by its name.
 */
import { TimeEstimateField } from '../../masks/fields/TimeEstimateField.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import {
  BusinessPartnerPickerField,
  ContactPickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
  TopicPickerField,
} from './appointmentFields.ts'
import { ContractDeliveryNotePickerField } from './ContractDeliveryNotePickerField.tsx'

/**
 * `FOR_NOBODY` is declared below, which works because it is read at render time, after the module
 * has run.
 */
export const AppointmentAssignmentSection = () => (
  <FormSection title="COMMON.ASSIGNMENT">
    <BusinessPartnerPickerField name="businessPartner" layout="wide" empty={FOR_NOBODY} />
    <ContactPickerField name="contact" />
    <TopicPickerField name="topicMarkList" />
    <ProjectPickerField name="project" layout="wide" />
    <ProjectProcessPickerField name="projectProcess" />
    <TimeEstimateField name="projectProcessDuration" />
    <ContractDeliveryNotePickerField />
  </FormSection>
)

/** The user's choice of "no company". Null means that the user has not chosen yet. */
const FOR_NOBODY = { data: null }
