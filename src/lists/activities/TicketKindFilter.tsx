import { DateTime } from 'luxon'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { isInForce } from '../../tables/filters/savedFilter.ts'
import type { ColumnFilterEntry } from '../../tables/grid/types.ts'
import { useTable, useTableValue } from '../../tables/grid/useTable.tsx'
import { QuickFilterSection } from '../../tables/view/QuickFilters.tsx'
import { CheckList } from '../../ui/lists/CheckList.tsx'
import { Indicator } from '../../ui/look/Indicator.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'

interface TicketKind {
  id: number | string
  name: string
}

/** Shows the open tickets of one kind that are due today or earlier. */
export function TicketKindFilter() {
  const t = useT()
  const table = useTable()
  const view = useTableValue((table) => table.view)
  const toFilter = useTableValue((table) => table.toFilter)
  const { data } = useDataProvider({
    entity: 'ticketKind',
    operationName: 'GetTicketKindList',
    data: { id: null, name: null },
  })
  const kinds = data.flatMap((kind) => kind ?? [])
  return (
    <QuickFilterSection>
      <TitledDivider size="part" title={t('TICKET.KIND')} />
      <CheckList
        hideCheckboxs
        style={{ paddingLeft: 0 }}
        all={kinds}
        value={kinds.filter((kind) => isInForce({ ...view, filters: dueTickets(kind) }, { view, toFilter }))}
        onChange={([kind]) => kind && table.change({ filters: dueTickets(kind), searchFilterText: '' })}
        renderIndicator={(id) => <OpenCount kind={id} />}
      />
    </QuickFilterSection>
  )
}

const dueTickets = ({ id, name }: TicketKind): ColumnFilterEntry[] => [
  { id: 'followUpDate', value: { value: { startDate: 'todayAndPast', endDate: null }, filterType: 'date' } },
  {
    id: 'status1',
    value: { value: [{ id: 'OFFEN', name: enumerationText('ticketStatus', 'OFFEN') }], filterType: 'ticketStatus' },
  },
  { id: 'ticketKind.id', value: { value: [{ id, name }], filterType: 'picker' } },
]

function OpenCount({ kind }: { kind: TicketKind['id'] }) {
  const { total, pending } = useDataProvider(
    {
      live: true,
      entity: 'ticket',
      data: { id: null },
      filter: [
        { followUpDate: { $lt: DateTime.now().endOf('day').toISO() } },
        { ticketKindId: { $eq: kind } },
        { status1: { $in: ['OFFEN'] } },
      ],
    },
    1,
  )
  return pending ? null : <Indicator variant="secondary" value={total} />
}
