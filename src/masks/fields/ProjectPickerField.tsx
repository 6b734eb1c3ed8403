import { useWatch } from 'react-hook-form'
import type { AnyShape, DataFilter } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { businessPartnerPickerFields } from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { useOpenFileAction } from '../files/useOpenFileAction.ts'
import { otherCustomerOf, partnerIn, projectsOf } from '../record/linkedRecords.ts'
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

/** Offers the projects of the form's company first, and tells if the chosen one belongs to another customer. */
export function ProjectPickerField({ prefilter, data, ...field }: Props) {
  const t = useT()
  const wanted = { ...itsPartners, ...data }
  const project = useWatch({ name: field.name })
  const actions = useOpenFileAction('project', project?.id)
  const partner = usePartner()
  const otherCustomer = otherCustomerOf(project, partner)
  return (
    <PickerField
      actions={actions}
      label="COMMON.PROJECT"
      number={(project) => project.number}
      note={otherCustomer && t('INPUTS.BELONGS_TO', otherCustomer)}
      picker={
        <RecordPicker
          of="project"
          favorites
          // The history shows recent projects before the user types. With a prefilter it could contain none of the
          // offered ones.
          useSearchHistory={!prefilter}
          data={wanted}
          prefilter={prefilter}
          offeredFirst={prefilter ? undefined : projectsOf(partner)}
        />
      }
      footer={<PickerFooter entity="project" data={{ id: null, name: null, number: null, ...wanted }} />}
      empty={null}
      {...field}
    />
  )
}

/** The customer or supplier of the form's record. */
function usePartner() {
  const [partner, mainAddress, customer, supplier] = useWatch({
    name: ['businessPartner', 'businessPartnerContactCombined.businessPartner', 'customer', 'supplier'],
  })
  return partner ?? mainAddress ?? partnerIn({ customer, supplier })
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
