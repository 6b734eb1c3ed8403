import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { menuEntry } from '../../ui/buttons/actions.ts'
import { type MenuEntry, MenuEntryItem } from '../../ui/layers/ToolbarMenu.tsx'
import { useMaskRights } from '../mask.tsx'

type Props = Pick<MenuEntry, 'disabled' | 'onClick'> & Omit<ComponentProps<typeof MenuEntryItem>, 'entry'>

/** The entry of a form's menu that deletes its record. */
export function MaskDeleteButton({ disabled, onClick, ...item }: Props) {
  const t = useT()
  // Who may delete only waits for the form.
  const disableReason = useMaskRights().delete ? '' : undefined
  return <MenuEntryItem {...item} entry={menuEntry('remove', { disabled, disableReason, onClick }, t)} />
}
