import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useTable } from '../../tables/grid/stateBag.tsx'
import { makeColumnFilterSetter, QuickFilterSection } from '../../tables/view/QuickFilters.tsx'
import { CheckList } from '../../ui/CheckList.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'

/** The groups that the company sorts its sales opportunities into. */
export function OpportunityGroupFilter() {
  const t = useT()
  const column = useTable().columnsById.groupId
  const { data } = useDataProvider({ entity: 'salesOpportunityGroup', data: { id: null, name: null } })
  return (
    <QuickFilterSection>
      <TitledDivider title={t('COMMON.GROUP')} />
      <CheckList
        all={data.flatMap((group) => group ?? [])}
        value={column?.filterValue?.value ?? []}
        onChange={makeColumnFilterSetter(column)}
      />
    </QuickFilterSection>
  )
}
