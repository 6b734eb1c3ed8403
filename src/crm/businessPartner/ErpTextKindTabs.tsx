import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import css from './DefaultErpTextSection.module.css'
import type { ErpTextKind } from './erpTexts.ts'

interface Props {
  label: string
  value: string
  tabs: ErpTextKind[]
  onChange: (event: unknown, value: string) => void
}

export const ErpTextKindTabs = ({ label, tabs, ...choice }: Props) => (
  <Tabs {...choice} aria-label={label} className={css.tabs} variant="scrollable" scrollButtons={false}>
    {tabs.map((tab) => (
      <Tab key={tab.value} {...tab} />
    ))}
  </Tabs>
)
