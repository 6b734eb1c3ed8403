import { Ungroup } from 'lucide-react'
import { useT } from '../i18n/texts.ts'
import type { MenuEntry } from '../ui/layers/ToolbarMenu.tsx'
import { DeleteIcon, SettingsIcon } from '../ui/look/icons.tsx'

export interface WidgetActions {
  onEdit: () => void
  onRemove: () => void
  /** Only for groups. */
  onBreakUp?: () => void
}

/** The menu of a widget that the user has created. */
export function useWidgetMenu({ onEdit, onBreakUp, onRemove }: WidgetActions): MenuEntry[] {
  const t = useT()
  return [
    { label: t('SETTINGS.SETTINGS'), Icon: SettingsIcon, onClick: onEdit },
    ...(onBreakUp ? [{ label: t('WIDGET.BREAKUP_GROUP'), Icon: Ungroup, onClick: onBreakUp }] : []),
    { label: t('COMMON.REMOVE'), Icon: DeleteIcon, onClick: onRemove },
  ]
}
