import { Copy, Forward, Reply, ReplyAll } from 'lucide-react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { CustomActionIcons } from '../../tables/view/customActions.tsx'
import type { CustomAction } from '../../tables/view/types.ts'
import type { OnOpenMask } from '../../ui/screens/screens.tsx'

/** The ways to create a mail from an earlier one. */
export const emailModes = ['sendAgain', 'reply', 'replyAll', 'forward'] as const
export type EmailMode = (typeof emailModes)[number]

interface Options {
  /** The id of the earlier mail. */
  id: number | string | undefined
  onOpenMask: OnOpenMask
  hasRight: boolean
  /** The mail was sent by this program. */
  outbound: boolean
}

const looks: Record<EmailMode, Pick<CustomAction, 'IconComponent'> & { title: TextKey }> = {
  sendAgain: { title: 'MASK.SEND_AGAIN', IconComponent: Copy },
  reply: { title: 'MASK.REPLY', IconComponent: Reply },
  replyAll: { title: 'MASK.REPLY_ALL', IconComponent: ReplyAll },
  forward: { title: 'MASK.FORWARD_ONTO', IconComponent: Forward },
}

/** Returns the actions for a received or sent mail. Its form and the list show them. */
export function useEmailActions({ id, onOpenMask, hasRight, outbound }: Options): CustomAction[] {
  const t = useT()
  return emailModes.map((mode) => ({
    ...looks[mode],
    actionKey: mode,
    title: t(looks[mode].title),
    disabled: !hasRight || (mode === 'sendAgain' && !outbound),
    disableReason: t(hasRight ? 'EMAIL.ONLY_SENT' : 'RIGHTS.MISSING'),
    onClick: () => onOpenMask.handler({ entity: 'eMail', params: { mode, templateId: String(id) } }),
    mode: 'oneSelected',
    // The header of the preview does not show them, because the subject needs the space.
    sections: ['toolbar', 'mobile', 'preview'],
  }))
}

export const EmailActionButtons = (options: Options) => (
  <CustomActionIcons actions={useEmailActions(options)} size="large" />
)
