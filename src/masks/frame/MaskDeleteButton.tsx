import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { type Action, namedAction } from '../../ui/buttons/actions.ts'
import { ActionMenuItem } from '../../ui/layers/ToolbarMenu.tsx'
import { useMaskRights } from '../mask.tsx'

type Props = Pick<Action, 'disabled' | 'onClick'> & Omit<ComponentProps<typeof ActionMenuItem>, 'action'>

/** The entry of a form's menu that deletes its record. */
export function MaskDeleteButton({ disabled, onClick, ...item }: Props) {
  const t = useT()
  // Who may delete only waits for the form.
  const disableReason = useMaskRights().delete ? '' : undefined
  return <ActionMenuItem {...item} action={namedAction('remove', { disabled, disableReason, onClick }, t)} />
}
