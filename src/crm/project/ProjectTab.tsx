import { useProjectCaptions } from '../../core/projectCaptions.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { ProjectCategoryPicker } from '../../pickers/CategoryClassPicker.tsx'
import { GroupPicker } from '../../pickers/GroupPicker.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { CategoriesField } from '../CategoriesField.tsx'
import { AccessGroups } from './AccessGroups.tsx'
import css from './ProjectTab.module.css'
import { fields } from './projectFields.ts'

const {
  BusinessPartnerPickerField,
  CheckField,
  ContactPickerField,
  CustomerPickerField,
  DateField,
  EmployeePickerField,
  Field,
  NumberField,
  PickerField,
  ProjectPickerField,
  SupplierPickerField,
} = fields

/** Prefers the company's own caption. */
const own = (text: string | undefined, usual: TextKey) => (text ? { text } : usual)

export function ProjectTab() {
  const captions = useProjectCaptions()
  return (
    <>
      <FormSection title="MASK.GENERAL">
        <Field name="name" label="INPUTS.DESCRIPTION" layout="full" />
        <Field name="number" label="INPUTS.NUMBER" layout="half" />
        <LookUpField name="projectKind" label="INPUTS.TYPE" type="PROJEKT_TYPE" />
        <LookUpField name="projectStatus" label="INPUTS.STATUS" type="PROJEKT_STATI" />
        <Field name="note" label="COMMON.NOTE" layout="full" multiline minRows={4} />
      </FormSection>
      <FormSection title="MASK.ASSIGNMENT">
        <ProjectPickerField
          name="parentProject"
          label="INPUTS.HEAD_PROJECT"
          layout="wide"
          data={{ projectAccessGroups: [{ id: null, name: null }] }}
        />
        <PickerField
          name="group"
          label="INPUTS.PROJECT_GROUP"
          layout="wide"
          picker={<GroupPicker entity="projectGroup" />}
          empty={null}
        />
        <CategoriesField picker={<ProjectCategoryPicker multiple />} />
      </FormSection>
      <FormSection title="MASK.PARTICIPANTS_AND_ADDRESSES">
        <CustomerPickerField name="customer" layout="firstWide" />
        <ContactPickerField name="customerContact" partner="customer" layout="wide" />
        <SupplierPickerField name="supplier" layout="firstWide" />
        <ContactPickerField name="supplierContact" partner="supplier" layout="wide" />
        <BusinessPartnerPickerField
          name="additionalAddress1.businessPartner"
          label="COMMON.DELIVERY_ADDRESS"
          layout="firstWide"
        />
        <BusinessPartnerPickerField
          name="additionalAddress2.businessPartner"
          label="INPUT.BILLING_ADDRESS"
          layout="wide"
        />
      </FormSection>
      <FormSection title="MASK.MANAGEMENT_AND_COSTS">
        <EmployeePickerField
          name="internalProjectManager"
          label={own(captions.internalProjectManagerCaption, 'COMMON.PROJECT_MANAGER_INTERNAL')}
        />
        <Field
          name="externalProjectManager"
          label={own(captions.externalProjectManagerCaption, 'COMMON.PROJECT_MANAGER_CUSTOMER')}
        />
        <PickerField
          name="costCenter"
          label="COMMON.COST_CENTER"
          layout="half"
          picker={<RecordPicker of="costCenter" />}
          empty={null}
        />
        <NumberField name="budget" label="INPUTS.BUDGET" unit="€" minimumFractionDigits={2} />
      </FormSection>
      <FormSection title="MASK.SCHEDULE">
        <DateField name="startDateOuter" label={own(captions.projectStarDateCaption, 'COMMON.PROJECT_START')} />
        <DateField
          name="endDateOuter"
          start="startDateOuter"
          label={own(captions.projectEndDateCaption, 'COMMON.PROJECT_END')}
        />
        <DateField name="startDateInner" label={own(captions.eventStartDateCaption, 'COMMON.EVENT_START')} />
        <DateField
          name="endDateInner"
          start="startDateInner"
          label={own(captions.eventEndDateCaption, 'COMMON.EVENT_END')}
        />
      </FormSection>
      <div className={css.halves}>
        <FormSection title="MASK.BLOCKAGES" columns={1}>
          <CheckField name="lockInhouseServices" label="INPUTS.BLOCKING_OF_PERSONAL_CONTRIBUTIONS" on={1} off={0} />
          <CheckField name="lockExternalServices" label="INPUTS.BLOCKING_OF_EXTERNAL_SERVICES" on={1} off={0} />
        </FormSection>
        <FormSection title="COMMON.RIGHTS_GROUP.TITLE_plural" columns={1}>
          <AccessGroups />
        </FormSection>
      </div>
    </>
  )
}

interface LookUpProps {
  name: 'projectKind' | 'projectStatus'
  label: 'INPUTS.TYPE' | 'INPUTS.STATUS'
  type: string
}

const LookUpField = ({ name, label, type }: LookUpProps) => (
  <PickerField
    name={name}
    label={label}
    layout="half"
    picker={<SimpleEntityPicker entity="lookUp" vars={{ type }} />}
  />
)
