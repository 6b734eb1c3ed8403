import Tab, { type TabProps } from '@mui/material/Tab'
import { useT } from '../i18n/texts.ts'
import { useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

export interface MaskTabProps extends TabProps {
  value: string
  /** Why it cannot be opened now. */
  objection?: string | false
}

/** A tab that says how many of its fields are wrong. */
export function MaskTab({ label, objection, ...tab }: MaskTabProps) {
  const t = useT()
  const count = useMaskTabContext().errors[tab.value] ?? 0
  if (objection) return <Tab label={label} {...tab} disabled title={objection} />
  if (!count) return <Tab label={label} {...tab} />
  return (
    <Tab
      {...tab}
      className={css.error}
      title={t('ERROR.SUBFIELDERROR', { count })}
      label={
        <>
          {label}
          <span className={css.badge}>{count}</span>
        </>
      }
    />
  )
}
