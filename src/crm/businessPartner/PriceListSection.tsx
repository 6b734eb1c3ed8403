import { type TextKey, useT } from '../../i18n/texts.ts'
import { EntityNeedsSaveHint } from '../../masks/EntityNeedsSaveHint.tsx'
import { InlineTable } from '../../masks/InlineTable.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { Column } from '../../tables/schema.ts'
import { CollapsibleSection } from '../../ui/CollapsibleSection.tsx'

interface Props {
  title: TextKey
  list: 'purchasePriceList' | 'customerIndividualPriceList'
  columns: Column[]
}

/** Prices as the articles hold them; here they can only be read. */
export function PriceListSection({ title, list, columns }: Props) {
  const t = useT()
  const { isCreateMode, data } = useMask()
  return (
    <CollapsibleSection title={t(title)} defaultOpen>
      {isCreateMode ? (
        <EntityNeedsSaveHint />
      ) : (
        <InlineTable columns={columns} data={data?.[list] ?? []} selectableRows={false} />
      )}
    </CollapsibleSection>
  )
}
