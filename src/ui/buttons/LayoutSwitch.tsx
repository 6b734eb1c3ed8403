import { LayoutGrid, List } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { HorizontalSelect } from '../fields/HorizontalSelect.tsx'

export type TableLayout = 'table' | 'cards'

interface Props {
  layout: TableLayout
  handleClick: (layout: TableLayout) => void
}

/** Switches a list between table and cards. */
export function LayoutSwitch({ layout, handleClick }: Props) {
  const t = useT()
  return (
    <HorizontalSelect
      value={layout}
      onClick={handleClick}
      items={[
        { value: 'table', Icon: List, title: t('LISTS_PAGES.LAYOUT_LIST') },
        { value: 'cards', Icon: LayoutGrid, title: t('LISTS_PAGES.LAYOUT_CARD') },
      ]}
    />
  )
}
