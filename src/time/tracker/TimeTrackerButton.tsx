import { TriangleAlert } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { TenantLink } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { NotLoaded } from '../../ui/waiting/FailedAlert.tsx'
import { isPresentTooLong } from './presence.ts'
import css from './TimeTrackerButton.module.css'
import { tooLongWarning, trackerLabel } from './trackerLabel.ts'
import { useStampButtons } from './useStampButtons.tsx'
import { useTimeTracker } from './useTimeTracker.ts'

/** Shows since when the user has been at work, with buttons to stamp. The text links to the time tracking page. */
export function TimeTrackerButton({ entryPoint }: { entryPoint: string }) {
  useT()
  const tracker = useTimeTracker(entryPoint)
  const buttons = useStampButtons(tracker)
  const isWide = useIsScreenFrom('sm')
  const tab = useSetting(SettingsCatalogue.timeTrackingTab())
  const chooseTab = () => void tab.set('workingTime')
  const { result, tryAgain } = tracker
  if (!result)
    return (
      // In the header of larger screens, it only appears when it is loaded.
      <div className={css.coming}>{!isWide && (tryAgain ? <NotLoaded onTryAgain={tryAgain} /> : <ComingValue />)}</div>
    )
  const isTooLong = isPresentTooLong(result)
  return (
    <div className={css.tracker} data-warning={isTooLong || undefined}>
      {isTooLong && <TriangleAlert size={20} aria-hidden />}
      <TenantLink to="/more/timetracking" onClick={chooseTab} onAuxClick={chooseTab}>
        {isTooLong ? tooLongWarning() : trackerLabel(result, !isWide)}
      </TenantLink>
      {/* On phones, the last button is below the thumb. */}
      {(isWide ? buttons : buttons.reverse()).map(({ stamp, title, ...button }) => (
        <IconButtonWithTooltip key={stamp} {...button} tooltip={title} />
      ))}
    </div>
  )
}
