import type { ReactNode } from 'react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { MaskPanel } from './MaskForm.tsx'
import { MaskPageHeader } from './MaskPageHeader.tsx'
import { EditingNotPossibleNotice } from './MaskStatusBanner.tsx'
import { MaskTab } from './MaskTab.tsx'
import { MaskTabContext } from './MaskTabContext.tsx'
import { MaskTabPanel } from './MaskTabPanel.tsx'
import { MaskTabs } from './MaskTabs.tsx'
import css from './settings.module.css'

interface Props {
  /** What is set here. */
  about: string
  /** What everybody decides for himself. */
  personal: ReactNode
  /** Without it there is nothing to decide for everybody. */
  general?: ReactNode
  first?: 'personal' | 'general'
  /** What is general holds for the whole company: others than its master user only read it. */
  isForMaster?: boolean
  hideBreadcrumbs?: boolean
}

/** How a part of the program behaves. Every change counts at once. */
export function SettingsView({ about, personal, general, first = 'personal', isForMaster, hideBreadcrumbs }: Props) {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  return (
    <MaskTabContext defaultValue={first}>
      <MaskPageHeader
        hideBreadcrumbs={hideBreadcrumbs}
        title={t('SETTINGS.SETTINGS')}
        subTitle={about}
        tabs={
          <MaskTabs>
            <MaskTab value="personal" label={t('COMMON.PERSONAL')} />
            <MaskTab value="general" label={t('COMMON.GENERAL')} objection={!general && t('COMMON.NOT_THERE_YET')} />
          </MaskTabs>
        }
      />
      <MaskTabPanel value="personal">
        <MaskPanel className={css.panel}>{personal}</MaskPanel>
      </MaskTabPanel>
      <MaskTabPanel value="general">
        {isForMaster && !isMaster && <EditingNotPossibleNotice />}
        <MaskPanel className={css.panel}>{general}</MaskPanel>
      </MaskTabPanel>
    </MaskTabContext>
  )
}
