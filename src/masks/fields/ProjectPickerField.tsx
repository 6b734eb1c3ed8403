import { useWatch } from 'react-hook-form'
import type { AnyShape, DataFilter } from '../../data/request.ts'
import { businessPartnerPickerFields } from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { useOpenFileAction } from '../files/useOpenFileAction.ts'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

/** Loaded with the project, because a form without a company takes over that of the project. */
const itsPartners = { customer: businessPartnerPickerFields, supplier: businessPartnerPickerFields } as const

interface Props extends NamedPickerFieldProps {
  /** Limits the projects in the picker, but not in the full list. */
  prefilter?: DataFilter
  /** Further fields to load of the picked project. */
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
        // The history shows recent projects before the user types. With a prefilter it could contain none of the
        // offered ones.
        <RecordPicker of="project" favorites useSearchHistory={!prefilter} data={wanted} prefilter={prefilter} />
      }
      footer={<PickerFooter entity="project" data={{ id: null, name: null, number: null, ...wanted }} />}
      empty={null}
      {...field}
    />
  )
}

/** Only shown if the record has a project. */
export function ProjectProcessPickerField(field: NamedPickerFieldProps) {
  const projectId = useWatch({ name: 'project', compute: (chosen) => chosen?.id })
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
