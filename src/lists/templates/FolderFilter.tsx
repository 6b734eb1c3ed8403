import { useDataProvider } from '../../data/useDataProvider.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { ChoiceTree } from '../../pickers/ChoiceTree.tsx'
import { useTable, useTableValue } from '../../tables/grid/useTable.tsx'
import { makeColumnFilterSetter, QuickFilterSection } from '../../tables/view/QuickFilters.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'

/** The folders of the company's templates, as a filter. */
export function FolderFilter() {
  const t = useT()
  const column = useTableValue(({ columnsById }) => columnsById.groupId)
  const { data, pending, failed, refetch } = useDataProvider({
    entity: useTable().entity === 'wordLetterTemplate' ? 'letterTemplateGroup' : 'documentTemplateGroup',
    data: { id: null, name: null },
  })
  const folders = sortedByName(
    data.flatMap((folder) => folder ?? []),
    ({ name }) => name,
  )
  return (
    <QuickFilterSection>
      <TitledDivider size="part" title={t('FIELDS.folder')} />
      <ChoiceTree
        tree={folders.map(({ id, name }) => ({ id: String(id), label: name }))}
        items={folders}
        pending={pending || failed}
        onTryAgain={failed ? refetch : undefined}
        value={column?.filterValue?.value}
        onChange={makeColumnFilterSetter(column)}
      />
    </QuickFilterSection>
  )
}
