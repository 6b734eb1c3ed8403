import { SquareArrowOutUpRight } from 'lucide-react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { webAddress } from '../../lib/webAddress.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { MaskGrid } from '../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../masks/mask.tsx'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { pastDateSections } from '../../ui/fields/dateSections.ts'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { asLink, isLink, useBeginning } from './beginning.tsx'
import { DocumentFiles } from './DocumentFiles.tsx'
import css from './DocumentMask.module.css'
import { fields } from './documentFields.ts'
import { TemplateField } from './TemplateField.tsx'

const {
  BusinessPartnerPickerField,
  ContactPickerField,
  DateField,
  EmployeePickerField,
  Field,
  PickerField,
  ProjectPickerField,
  TopicPickerField,
} = fields

/** The fields of a document on the left, its file on the right. */
export function DocumentTab() {
  const t = useT()
  const { isCreateMode } = useMask()
  const { beginning } = useBeginning()
  const path = useWatch({ name: 'filePath' })
  const isWebPage = beginning ? beginning.kind === 'link' : isLink(path)
  return (
    <div className={css.columns}>
      <div className={css.about}>
        <FormSection title="COMMON.ASSIGNMENT" columns={2}>
          <BusinessPartnerPickerField name="businessPartner" />
          <ContactPickerField name="contact" />
          <EmployeePickerField name="user" layout="first" />
          <DateField dateSections={pastDateSections} name="date" label="FILTERS.DATE" clearable={false} />
          <ProjectPickerField name="project" layout="full" />
        </FormSection>
        {isCreateMode && !isWebPage && <TargetFolder />}
        {isWebPage && <ExternalSource />}
        <CollapsibleSection title={t('COMMON.CONTENTS')} defaultOpen className={css.text}>
          <MaskGrid columns={1} className={css.fields}>
            <TopicPickerField name="topicMarkList" type="document" />
            <Field name="note" label="COMMON.SUBJECT_OR_CONTENT" multiline minRows={8} />
          </MaskGrid>
        </CollapsibleSection>
      </div>
      <div className={css.preview}>
        {beginning?.kind === 'template' && (
          <FormSection title="COMMON.TEMPLATE" columns={1}>
            <TemplateField />
          </FormSection>
        )}
        <DocumentFiles />
      </div>
    </div>
  )
}

/** The project's folder that the file is stored in. */
function TargetFolder() {
  const project = useWatch({ name: 'project', compute: (project) => project?.id })
  const { data } = useDataProvider({
    entity: 'project',
    data: { id: null, projectSubDirectories: [{ id: null, name: null }] },
    filter: [{ id: { $eq: project } }],
    skip: !project,
  })
  // While the folders load, `data` still holds the previous project.
  const folders = data.find((one) => one?.id === project)?.projectSubDirectories
  if (!folders?.length) return null
  return (
    <FormSection title="COMMON.TARGET" columns={1}>
      <PickerField
        name={'assignedToFolder' as 'project'}
        label="COMMON.FOLDER"
        picker={<FixedDataPicker dataSet={folders} sortData />}
        empty={null}
      />
    </FormSection>
  )
}

function ExternalSource() {
  const t = useT()
  const { isEditMode } = useMask()
  const { getValues, setValue } = useFormContext()
  const address = webAddress(useWatch({ name: 'filePath' }))
  return (
    <FormSection title="COMMON.EXTERNAL_SOURCE" columns={1}>
      <Field
        name="filePath"
        label="INPUTS.LINK"
        disabled={isEditMode || undefined}
        // Adds "https://", because the server would take the address for a file path.
        onBlur={() => setValue('filePath', asLink(getValues('filePath').trim()), { shouldDirty: true })}
        actions={
          address
            ? [
                {
                  IconComponent: SquareArrowOutUpRight,
                  title: t('MASK.OPEN_LINK'),
                  href: address,
                  target: '_blank',
                  rel: 'noreferrer',
                },
              ]
            : undefined
        }
      />
    </FormSection>
  )
}
