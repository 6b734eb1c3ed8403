import Tabs from '@mui/material/Tabs'
import { Children, isValidElement, type ReactNode } from 'react'
import type { MaskTabProps } from './MaskTab.tsx'
import { useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

/** The tab bar of `MaskTab`s; it scrolls sideways where there is no room. */
export function MaskTabs({ children }: { children: ReactNode }) {
  const { value, onChange } = useMaskTabContext()
  const tabs = Children.toArray(children).filter((child) => isValidElement<MaskTabProps>(child))
  return (
    <Tabs
      className={css.tabs}
      variant="scrollable"
      scrollButtons={false}
      value={tabs.some((tab) => tab.props.value === value) ? value : false}
      onChange={(_, tab: string) => onChange(tab)}
    >
      {tabs}
    </Tabs>
  )
}
