import { useT } from '../../i18n/texts.ts'
import { FilterEditor } from '../../tables/filters/FilterEditor.tsx'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import { QuickFilterSection } from '../../tables/view/QuickFilters.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'

/** The company's groups of sales opportunities, as a filter that is always visible. */
export function OpportunityGroupFilter() {
  const t = useT()
  const column = useTableValue(({ columnsById }) => columnsById.groupId)
  return (
    <QuickFilterSection>
      <TitledDivider size="part" title={t('COMMON.GROUP')} />
      {column && <FilterEditor column={column} />}
    </QuickFilterSection>
  )
}
