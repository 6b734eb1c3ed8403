import { useWatch } from 'react-hook-form'
import type { AnyShape, DataFilter } from '../../data/request.ts'
import { businessPartnerPickerFields } from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { useOpenFileAction } from '../files/useOpenFileAction.ts'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

/** A form that names nobody yet takes over whom the project is for. */
const itsPartners = { customer: businessPartnerPickerFields, supplier: businessPartnerPickerFields } as const

interface Props extends NamedPickerFieldProps {
  /** Which projects are offered at once; the whole list knows them all. */
  prefilter?: DataFilter
  /** What the form has to know of the picked project besides. */
  data?: AnyShape
}

export function ProjectPickerField({ prefilter, data, ...field }: Props) {
  const wanted = { ...itsPartners, ...data }
  const id = useWatch({ name: field.name, compute: (chosen) => chosen?.id })
  const actions = useOpenFileAction('project', id)
  return (
    <PickerField
      actions={actions}
      label="COMMON.PROJECT"
      number={(project) => project.number}
      picker={
        // The last used ones stand in for all: where only some are offered, there may be none among them.
        <RecordPicker of="project" favorites useSearchHistory={!prefilter} data={wanted} prefilter={prefilter} />
      }
      footer={<PickerFooter entity="project" data={{ id: null, name: null, number: null, ...wanted }} />}
      empty={null}
      {...field}
    />
  )
}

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
      picker={<RecordPicker of="projectProcess" prefilter={[{ projectId: { $eq: projectId } }]} />}
      text={(step) => step?.process}
      empty={null}
      {...field}
    />
  )
}
