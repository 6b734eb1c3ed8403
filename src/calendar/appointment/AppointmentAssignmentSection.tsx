import { Info } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { FormSection } from '../../masks/FormSection.tsx'
import { Tooltip } from '../../ui/Tooltip.tsx'
import {
  BusinessPartnerPickerField,
  ContactPickerField,
  NumberField,
  ProjectPickerField,
  ProjectProcessPickerField,
  TopicPickerField,
} from './appointmentFields.ts'
import { ContractDeliveryNotePickerField } from './ContractDeliveryNotePickerField.tsx'

export const AppointmentAssignmentSection = () => (
  <FormSection title="COMMON.ASSIGNMENT">
    <BusinessPartnerPickerField name="businessPartner" layout="wide" empty={FOR_NOBODY} />
    <ContactPickerField name="contact" />
    <TopicPickerField name="topicMarkList" label="COMMON.TOPIC" />
    <ProjectPickerField name="project" layout="wide" />
    <ProjectProcessPickerField name="projectProcess" />
    <TimeEstimate />
    <ContractDeliveryNotePickerField />
  </FormSection>
)

/** Not the same as nothing said. */
const FOR_NOBODY = { data: null }

/** Stored in days of eight hours. */
function TimeEstimate() {
  const t = useT()
  return (
    <NumberField
      name="projectProcessDuration"
      label="INPUTS.TIME_ESTIMATION"
      perStored={8}
      unit="h"
      placeholder="0,00"
      iconRight={
        <Tooltip title={t('MASK.USED_FOR_RESSOURCE_PLANNING')}>
          <Info size={20} />
        </Tooltip>
      }
    />
  )
}
