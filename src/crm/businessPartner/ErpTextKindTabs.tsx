import { TabRow } from '../../ui/look/TabRow.tsx'
import css from './DefaultErpTextSection.module.css'
import type { ErpTextKind } from './erpTexts.ts'

interface Props {
  label: string
  value: string
  tabs: ErpTextKind[]
  onChange: (event: unknown, value: string) => void
}

export const ErpTextKindTabs = ({ label, tabs, value, onChange }: Props) => (
  <TabRow
    isSmall
    aria-label={label}
    className={css.tabs}
    items={tabs.map((tab) => ({ id: tab.value, name: tab.label }))}
    value={value}
    onChange={(tab) => onChange(undefined, tab)}
  />
)
