import { useWatch } from 'react-hook-form'
import { PickerFooter } from '../pickers/PickerFooter.tsx'
import { ProjectPicker, ProjectProcessPicker, projectPickerFields } from '../pickers/ProjectPicker.tsx'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

export const ProjectPickerField = (field: NamedPickerFieldProps) => (
  <PickerField
    label="COMMON.PROJECT"
    picker={<ProjectPicker />}
    footer={<PickerFooter entity="project" data={projectPickerFields} />}
    empty={null}
    {...field}
  />
)

interface StepProps extends NamedPickerFieldProps {
  /** The field that holds the project. The step is there only while that one is filled. */
  project?: string
}

export function ProjectProcessPickerField({ project = 'project', ...field }: StepProps) {
  const projectId = useWatch({ name: project, compute: (chosen) => chosen?.id })
  if (!projectId) return null
  return (
    <PickerField
      label="COMMON.PROJECTPROCESS"
      picker={<ProjectProcessPicker projectId={projectId} />}
      text={(step) => step?.process}
      empty={null}
      {...field}
    />
  )
}
