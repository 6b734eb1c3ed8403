import { type IconButtonProps, IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { TooltipActionButton } from '../../ui/buttons/TooltipActionButton.tsx'
import type { ActionPlace, CustomAction } from './types.ts'

/** Returns the list's own actions that are available for the selection in this place. */
export const offeredActions = (
  actions: readonly CustomAction[] = [],
  selected: number,
  section?: ActionPlace,
): readonly CustomAction[] =>
  actions.filter(({ mode, sections }) => {
    const place = section === 'selection' ? 'toolbar' : section
    if (place && sections && !sections.includes(place)) return false
    if (section === 'selection') return mode === 'someSelected' && selected > 1
    if (section === 'toolbar' && mode === 'someSelected') return selected === 1
    return mode === 'always' || (mode === 'oneSelected' ? selected === 1 : selected > 0)
  })

interface Props {
  actions: readonly CustomAction[]
}

/** Shows the actions in the toolbar, some with their title. */
export const CustomActionButtons = ({ actions }: Props) =>
  actions.map((action) =>
    action.hasText ? (
      <TooltipActionButton key={action.actionKey} {...buttonOf(action)} title={action.title} />
    ) : (
      <ActionIcon key={action.actionKey} action={action} />
    ),
  )

/** Shows the actions as icons, because the header of a preview and the toolbar on phones have little space. */
export const CustomActionIcons = ({ actions, size }: Props & Size) =>
  actions.map((action) => <ActionIcon key={action.actionKey} action={action} size={size} />)

type Size = Pick<IconButtonProps, 'size'>
const ActionIcon = ({ action, size }: { action: CustomAction } & Size) => (
  <IconButtonWithTooltip {...buttonOf(action)} size={size} strong={action.strong} tooltip={action.title} />
)

const buttonOf = ({ IconComponent, onClick, href, disabled, disableReason }: CustomAction) => ({
  icon: <IconComponent size={20} strokeWidth={1.75} aria-hidden />,
  onClick,
  href,
  disabled,
  disableReason,
})
