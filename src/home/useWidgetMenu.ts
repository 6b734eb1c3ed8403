import { Ungroup } from 'lucide-react'
import { useT } from '../i18n/texts.ts'
import type { Action } from '../ui/buttons/actions.ts'
import { DeleteIcon, SettingsIcon } from '../ui/look/icons.tsx'

export interface WidgetActions {
  onEdit: () => void
  onRemove: () => void
  /** Only for groups. */
  onBreakUp?: () => void
}

/** The menu of a widget that the user has created. */
export function useWidgetMenu({ onEdit, onBreakUp, onRemove }: WidgetActions): Action[] {
  const t = useT()
  return [
    { title: t('SETTINGS.SETTINGS'), IconComponent: SettingsIcon, onClick: onEdit },
    ...(onBreakUp ? [{ title: t('WIDGET.BREAKUP_GROUP'), IconComponent: Ungroup, onClick: onBreakUp }] : []),
    { title: t('COMMON.REMOVE'), IconComponent: DeleteIcon, onClick: onRemove },
  ]
}
