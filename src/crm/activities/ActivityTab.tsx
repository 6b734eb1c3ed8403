import { useT } from '../../i18n/texts.ts'
import { TimeEstimateField } from '../../masks/fields/TimeEstimateField.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { MaskGrid } from '../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../masks/mask.tsx'
import { comingDateSections, pastDateSections } from '../../ui/fields/dateSections.ts'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import css from './ActivityTab.module.css'
import { fields } from './activityFields.ts'

const {
  BusinessPartnerPickerField,
  ContactPickerField,
  DateField,
  EmployeePickerField,
  Field,
  ProjectPickerField,
  ProjectProcessPickerField,
  TaskPriorityPickerField,
  TaskStatusPickerField,
  TitleField,
  TopicPickerField,
} = fields

const titles = { task: 'COMMON.TASK', note: 'COMMON.NOTE', callMemo: 'COMMON.CALLMEMO' } as const

/** The text on the left has most of the space; people and records are on the right. */
export function ActivityTab() {
  const t = useT()
  const kind = useMask().entity as keyof typeof titles
  return (
    <div className={css.columns}>
      <CollapsibleSection title={t(titles[kind])} defaultOpen className={css.text}>
        <MaskGrid columns={1} className={css.fields}>
          <TitleField name="title" label="FIELDS.subject" />
          <Field name="note" label="INPUTS.NOTE" multiline minRows={12} />
        </MaskGrid>
      </CollapsibleSection>
      <div className={css.settings}>
        <FormSection title="INPUTS.PERIOD" columns={2}>
          {kind === 'task' && (
            <>
              <DateField dateSections={comingDateSections} name="date" label="INPUTS.START" clearable={false} />
              <DateField name="endDate" start="date" movesStart label="INPUTS.DUE" />
              <DateField
                dateSections={comingDateSections}
                name="reminderDate"
                label="INPUTS.REMIND"
                withTime
                layout="full"
              />
            </>
          )}
          {kind === 'note' && (
            <DateField
              dateSections={pastDateSections}
              name="date"
              label="INPUTS.DATE"
              clearable={false}
              layout="full"
            />
          )}
          {kind === 'callMemo' && (
            <DateField
              dateSections={pastDateSections}
              name="date"
              label="COMMON.DATE"
              withTime
              clearable={false}
              layout="full"
            />
          )}
        </FormSection>
        <FormSection title="INPUTS.PARTICIPANTS" columns={1}>
          <BusinessPartnerPickerField name="businessPartner" />
          <ContactPickerField name="contact" />
          <EmployeePickerField name="user" label={kind === 'task' ? 'FIELDS.user_task' : 'COMMON.PERSON'} />
        </FormSection>
        <FormSection title="INPUTS.ASSIGNMENT" columns={1}>
          <ProjectPickerField name="project" />
          <ProjectProcessPickerField name="projectProcess" />
          <TopicPickerField name="topicMarkList" />
        </FormSection>
        {kind === 'task' && (
          <FormSection title="INPUTS.ADDITIONAL_SETTINGS" columns={2}>
            <TaskStatusPickerField name="status" />
            <TaskPriorityPickerField name="priority" />
            <TimeEstimateField name="timeRequired" />
          </FormSection>
        )}
      </div>
    </div>
  )
}
