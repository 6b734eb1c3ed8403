import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { useDraftCopy } from './draft.tsx'
import { ErpSettings } from './ErpSettings.tsx'

export function DocumentMenu() {
  const { kind } = useDraftCopy()
  return (
    <MoreActionsMenu>
      <SettingsMenuItem view={<ErpSettings kind={kind} />} />
    </MoreActionsMenu>
  )
}
