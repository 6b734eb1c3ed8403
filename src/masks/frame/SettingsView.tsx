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
  /** The subject of the settings. */
  about: string
  /** The settings of the user. */
  personal: ReactNode
  /** The settings for all users, if there are any. */
  general?: ReactNode
  first?: 'personal' | 'general'
  /** The general settings apply to the whole company, so that only the master user can change them. */
  isForMaster?: boolean
  hideBreadcrumbs?: boolean
}

/** A settings page for a part of the program. Every change applies immediately. */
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
