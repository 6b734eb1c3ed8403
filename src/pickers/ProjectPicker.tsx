import type { AnyRecord } from '../data/request.ts'
import text from '../ui/text.module.css'
import { businessPartnerPickerFields } from './BusinessPartnerPicker.tsx'
import type { PickerProps } from './FixedDataPicker.tsx'
import { ListPicker } from './ListPicker.tsx'

/** With the customer and the supplier, whom a form may take over from the chosen project. */
export const projectPickerFields = {
  id: null,
  name: null,
  number: null,
  customer: businessPartnerPickerFields,
  supplier: businessPartnerPickerFields,
} as const

export const ProjectPicker = ({ data, ...picker }: PickerProps) => (
  <ListPicker
    entity="project"
    filterBy={['name', 'number']}
    sortBy="name"
    useSearchHistory
    favorites
    renderItemContent={ProjectItem}
    {...picker}
    data={{ ...projectPickerFields, ...data }}
  />
)

const ProjectItem = ({ number, name }: AnyRecord) => (
  <>
    {number && <span className={text.muted}>{number} |</span>}
    <span title={name}>{name}</span>
  </>
)

/** The steps of one project. */
export const ProjectProcessPicker = ({ projectId, ...picker }: PickerProps & { projectId: number }) => (
  <ListPicker
    entity="projectProcess"
    filterBy={['process', 'number']}
    sortBy="process"
    renderItemContent={({ process }) => <span title={process}>{process}</span>}
    {...picker}
    data={{ id: null, process: null, ...picker.data }}
    prefilter={[{ projectId: { $eq: projectId } }, ...(picker.prefilter ?? [])]}
  />
)
