import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { type Action, namedAction } from '../../ui/buttons/actions.ts'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import { useMaskRights } from '../mask.tsx'

type Props = Pick<Action, 'disabled' | 'onClick'> & Omit<ComponentProps<typeof ActionMenuItem>, 'action'>

/** The menu entry that deletes the record of a form. */
export function MaskDeleteButton({ disabled, onClick, ...item }: Props) {
  const t = useT()
  // With the right to delete, the entry is only disabled for a moment, which needs no explanation.
  const disableReason = useMaskRights().delete ? '' : undefined
  return <ActionMenuItem {...item} action={namedAction('remove', { disabled, disableReason, onClick }, t)} />
}
