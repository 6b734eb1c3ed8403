import { type TextKey, useT } from '../../i18n/texts.ts'
import { InlineTable } from '../../masks/fields/InlineTable.tsx'
import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { Column, ListCard } from '../../tables/columns.ts'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'

interface Props {
  title: TextKey
  list: 'purchasePriceList' | 'customerIndividualPriceList'
  columns: Column[]
  card: ListCard
}

/** Read-only prices, which are stored with the articles. */
export function PriceListSection({ title, list, columns, card }: Props) {
  const t = useT()
  const { isCreateMode, data } = useMask()
  return (
    <CollapsibleSection title={t(title)} defaultOpen>
      {isCreateMode ? (
        <EntityNeedsSaveHint />
      ) : (
        <InlineTable columns={columns} card={card} data={data?.[list] ?? []} selectableRows={false} />
      )}
    </CollapsibleSection>
  )
}
