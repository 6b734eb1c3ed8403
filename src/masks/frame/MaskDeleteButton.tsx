import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { menuEntry } from '../../ui/buttons/actions.ts'
import { type MenuEntry, MenuEntryItem } from '../../ui/layers/ToolbarMenu.tsx'
import { useMaskRights } from '../mask.tsx'

type Props = Pick<MenuEntry, 'disabled' | 'onClick'> & Omit<ComponentProps<typeof MenuEntryItem>, 'entry'>

/** The menu entry that deletes the record of a form. */
export function MaskDeleteButton({ disabled, onClick, ...item }: Props) {
  const t = useT()
  // With the right to delete, the entry is only disabled for a moment, which needs no explanation.
  const disableReason = useMaskRights().delete ? '' : undefined
  return <MenuEntryItem {...item} entry={menuEntry('remove', { disabled, disableReason, onClick }, t)} />
}
