import { Copy, Forward, Reply, ReplyAll } from 'lucide-react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { CustomActionIcons } from '../../tables/view/customActions.tsx'
import type { CustomAction } from '../../tables/view/types.ts'
import type { OnOpenMask } from '../../ui/screens/screens.tsx'

/** The ways to create a mail from an earlier one. */
export const emailModes = ['sendAgain', 'reply', 'replyAll', 'forward'] as const
export type EmailMode = (typeof emailModes)[number]

interface Options {
  /** Of the earlier mail. */
  id: number | string | undefined
  onOpenMask: OnOpenMask
  /** The user may write e-mails. */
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

/** What can be done with a mail that has arrived or was sent, for its form and for the list. */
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
    // Not in the header of the preview, where the subject needs the space.
    sections: ['toolbar', 'mobile', 'preview'],
  }))
}

export const EmailActionButtons = (options: Options) => (
  <CustomActionIcons actions={useEmailActions(options)} size="large" />
)
