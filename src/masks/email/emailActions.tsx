import { Copy, Forward, type LucideIcon, Reply, ReplyAll } from 'lucide-react'
import type { ComponentType } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import type { CustomActionSection } from '../../tables/view/types.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import type { OnOpenMask } from '../../ui/screens/screens.tsx'

/** The ways to create a mail from an earlier one. */
export const emailModes = ['sendAgain', 'reply', 'replyAll', 'forward'] as const
export type EmailMode = (typeof emailModes)[number]

interface Options {
  onOpenMask: OnOpenMask
  /** The user may write e-mails. */
  hasRight: boolean
  /** The mail was sent by this program. */
  outbound: boolean
}

const asButton = (Icon: LucideIcon) => () => <Icon size={20} strokeWidth={1.75} aria-hidden />

const actions: { mode: EmailMode; title: TextKey; Icon: ComponentType }[] = [
  { mode: 'sendAgain', title: 'MASK.SEND_AGAIN', Icon: asButton(Copy) },
  { mode: 'reply', title: 'MASK.REPLY', Icon: asButton(Reply) },
  { mode: 'replyAll', title: 'MASK.REPLY_ALL', Icon: asButton(ReplyAll) },
  { mode: 'forward', title: 'MASK.FORWARD_ONTO', Icon: asButton(Forward) },
]

/** The actions for a received or sent mail, for buttons and lists. */
export function useEmailActions({ onOpenMask, hasRight, outbound }: Options) {
  const t = useT()
  const navigateTo = (mode?: EmailMode, id?: number | string) => {
    if (mode && id !== undefined) onOpenMask.handler({ entity: 'eMail', params: { mode, templateId: String(id) } })
  }
  const emailActionDefinitions = actions.map(({ mode, title, Icon }) => ({
    actionKey: mode,
    IconComponent: Icon,
    title: t(title),
    tooltip: t(title),
    disabled: !hasRight || (mode === 'sendAgain' && !outbound),
    disableReason: t(hasRight ? 'EMAIL.ONLY_SENT' : 'RIGHTS.MISSING'),
    handler: (id: number | string) => navigateTo(mode, id),
    mode: 'Edit' as const,
    // Not in the header of the preview, where the subject needs the space.
    sections: ['toolbar', 'mobile'] as CustomActionSection[],
  }))
  return { navigateTo, emailActionDefinitions }
}

/** The same actions as a row of buttons. */
export function EmailActionButtons({ id, ...options }: Options & { id: number | string }) {
  return useEmailActions(options).emailActionDefinitions.map(
    ({ actionKey, IconComponent, title, handler, ...state }) => (
      <IconButtonWithTooltip
        key={actionKey}
        size="large"
        icon={<IconComponent />}
        tooltip={title}
        disabled={state.disabled}
        disableReason={state.disableReason}
        onClick={() => handler(id)}
      />
    ),
  )
}
