import { use } from 'react'
import { useUser } from '../../core/user.tsx'
import { entityName, useT } from '../../i18n/texts.ts'
import { PickerFooterBar, PickerFooterButton } from '../../pickers/PickerFooterBar.tsx'
import { ClosePickerContext } from '../../pickers/PickerPopover.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'

const RatingStatusSettings = Loadable(lazyImport(() => import('./RatingStatusSettings.tsx'), 'RatingStatusSettings'))

/** The footer of the rating picker. Only the master user can edit the ratings. */
export function RatingStatusFooter() {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  const closePicker = use(ClosePickerContext)
  const openOverlay = useOpenOverlay()
  if (!isMaster) return null
  const open = () => {
    closePicker()
    openOverlay({
      width: 'settings',
      title: t('COMMON.SETTINGS'),
      subTitle: entityName('salesOpportunities', 2),
      view: <RatingStatusSettings />,
    })
  }
  return (
    <PickerFooterBar>
      <PickerFooterButton startIcon={<SettingsIcon size={18} />} onClick={open}>
        {t('COMMON.SETTINGS')}
      </PickerFooterButton>
    </PickerFooterBar>
  )
}
