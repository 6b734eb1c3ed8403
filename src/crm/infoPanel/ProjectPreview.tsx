import type { FileDisplayItem } from '../../core/settings/catalogue.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import type { TextKey } from '../../i18n/texts.ts'
import { formatDateFilterLabel } from '../../tables/filters/dateRange.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import text from '../../ui/look/text.module.css'
import { type PreviewProps, useScreens } from '../../ui/screens/screens.tsx'
import { categoryFields } from '../categories.ts'
import { ProjectCategories } from './Categories.tsx'
import { Fact, type FactProps } from './Fact.tsx'
import { ClosedWarning, type InfoItems, InfoPanel, Note } from './InfoPanel.tsx'
import { useInfoItemLabel } from './infoItemLabels.ts'

const named = { id: null, name: null } as const
const fields = {
  ...named,
  number: null,
  documentDirectory: null,
  group: named,
  projectKind: named,
  projectStatus: { ...named, closedStatus: null },
  parentProject: named,
  customer: named,
  supplier: named,
  internalProjectManager: { id: null, displayName: null },
  externalProjectManager: null,
  startDateInner: null,
  endDateInner: null,
  startDateOuter: null,
  endDateOuter: null,
  budget: null,
  ...categoryFields,
  note: null,
} as const

export const ProjectPreview = (props: PreviewProps) => (
  <InfoPanel
    {...props}
    entity="project"
    fields={fields}
    warning={
      <ClosedWarning
        field="projectStatus"
        isClosed={(status?: { closedStatus: number } | null) => status?.closedStatus === -1}
        text="FILES_PREVIEW.CLOSED_WARNING.PROJECT"
      />
    }
    items={items}
  />
)

const items: InfoItems = {
  number: (
    <Fact label="COMMON.NUMBER" of={['number']}>
      {({ number }) => number || null}
    </Fact>
  ),
  kind: <NamedFact label="COMMON.KIND" of="projectKind" />,
  projectDirectory: (
    <Fact label="COMMON.PROJECT_DIRECTORY" of={['documentDirectory']}>
      {({ documentDirectory }) => documentDirectory}
    </Fact>
  ),
  parentProject: <NamedFact label="FILE_CONTACTS.PARENT_PROJECT" of="parentProject" />,
  status: <NamedFact label="FILE_CONTACTS.STATUS" of="projectStatus" />,
  group: <NamedFact label="COMMON.GROUP" of="group" />,
  customerSupplier: (
    <>
      <PartnerFact label="COMMON.CUSTOMER" of="customer" />
      <PartnerFact label="COMMON.SUPPLIER" of="supplier" />
    </>
  ),
  internalProjectLeaders: (
    <CaptionedFact item="internalProjectLeaders" of={['internalProjectManager']}>
      {({ internalProjectManager }) => internalProjectManager?.displayName}
    </CaptionedFact>
  ),
  customerProjectLeaders: (
    <CaptionedFact item="customerProjectLeaders" of={['externalProjectManager']}>
      {({ externalProjectManager }) => externalProjectManager}
    </CaptionedFact>
  ),
  projectPeriod: (
    <CaptionedFact item="projectPeriod" of={['startDateOuter', 'endDateOuter']}>
      {({ startDateOuter, endDateOuter }) => formatDateFilterLabel(startDateOuter, endDateOuter, false)}
    </CaptionedFact>
  ),
  eventPeriod: (
    <CaptionedFact item="eventPeriod" of={['startDateInner', 'endDateInner']}>
      {({ startDateInner, endDateInner }) => formatDateFilterLabel(startDateInner, endDateInner, false)}
    </CaptionedFact>
  ),
  budget: (
    <Fact label="COMMON.BUDGET" of={['budget']}>
      {({ budget }) => !!budget && `${formatNumber(budget)} €`}
    </Fact>
  ),
  categories: <ProjectCategories />,
  note: <Note />,
}

function NamedFact({ label, of }: { label: TextKey; of: string }) {
  return (
    <Fact label={label} of={[of]}>
      {({ [of]: linked }) => linked?.name}
    </Fact>
  )
}

interface CaptionedFactProps<Name extends string> extends Omit<FactProps<Name>, 'label'> {
  item: FileDisplayItem
}

/** Uses the company's own name for the fact, if there is one. */
function CaptionedFact<const Name extends string>({ item, ...fact }: CaptionedFactProps<Name>) {
  return <Fact label={{ text: useInfoItemLabel()(item) }} {...fact} />
}

/** A link to the customer or supplier; hidden if there is none. */
function PartnerFact({ label, of }: { label: TextKey; of: 'customer' | 'supplier' }) {
  const { recordPath } = useScreens()
  return (
    <Fact label={label} of={[of]} isOptional>
      {({ [of]: partner }) =>
        partner?.name && (
          <ButtonOrLink className={text.link} href={recordPath(of, partner.id)}>
            {partner.name}
          </ButtonOrLink>
        )
      }
    </Fact>
  )
}
