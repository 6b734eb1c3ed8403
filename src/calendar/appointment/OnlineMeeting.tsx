import { useWatch } from 'react-hook-form'
import { useIsMsTeamsAvailable } from '../../core/msTeams.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { webAddress } from '../../lib/webAddress.ts'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { TeamsMeetingIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import css from './appointment.module.css'
import { CheckField } from './appointmentFields.ts'

/** The link to the online meeting. If there is none, a checkbox asks the server to create one. */
export function OnlineMeeting() {
  const t = useT()
  const address = meetingAddress(useWatch({ name: 'meetingUrl' }))
  if (!address) return <CreateMeetingField />
  return (
    <div className={`${css.meeting} ${layoutClass('wide')}`}>
      <TeamsMeetingIcon width={20} height={20} />
      {t('COMMON.TEAMS_TERMIN')}:
      <a className={text.link} href={address} target="_blank" rel="noopener" title={address}>
        {`${address.slice(0, 41)}[...]`}
      </a>
    </div>
  )
}

export function CreateMeetingField() {
  const t = useT()
  const isOfferedHere = useSetting(SettingsCatalogue.msTeams()).value
  const isOffered = useIsMsTeamsAvailable() && isOfferedHere
  return (
    <CheckField
      name="exchangeMeeting"
      label="COMMON.TEAMS_CREATE"
      icon={<TeamsMeetingIcon width={20} height={20} />}
      disabled={isOffered ? undefined : true}
      title={isOffered ? undefined : t('COMMON.TEAMS_MISSING')}
    />
  )
}

/** The server stores {"Url": "https://…"}. */
function meetingAddress(stored: unknown) {
  if (!stored) return undefined
  try {
    return webAddress(JSON.parse(String(stored))?.Url)
  } catch {
    console.warn('The address of an online meeting cannot be read.')
    return undefined
  }
}
