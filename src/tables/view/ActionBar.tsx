import type { MouseEvent, ReactNode, Ref } from 'react'
import { type ActionName, actionLooks } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import css from './ActionBar.module.css'
import { type BoundActions, CustomActionButtons } from './customActions.tsx'

/** These actions come first. Those that change only the view are at the right end. */
const doing = [
  'add',
  'edit',
  'call',
  'open',
  'remove',
  'download',
  'share',
  'duplicate',
  'convert',
  'go',
  'export',
  'clone',
  'openPaymentMask',
] as const
const viewing = ['filter', 'group', 'search', 'layout', 'unfoldAll', 'columns'] as const
type ActionKind = ActionName | (typeof viewing)[number]

export interface ActionBarItem {
  onClick?: (event: MouseEvent<HTMLElement>) => void
  /** Makes it a link. */
  href?: string
  disabled?: boolean
  disableReason?: string
  dataTestId?: string
  /** The anchor of popovers that belong to the item. */
  rootRef?: Ref<HTMLDivElement>
  /** Shown after the button. */
  children?: ReactNode
  /** Replaces the button. */
  control?: ReactNode
}

type ActionItems = Partial<Record<ActionKind, ActionBarItem | (() => void)>>

interface Props extends ActionItems {
  /** Disables all items that do not define it themselves. */
  disabled?: boolean
  hideTooltip?: boolean
  /** Fills the available width. */
  takeAvailableSpace?: boolean
  customActions?: BoundActions
  /** Shown at the right end. */
  menu?: ReactNode
  className?: string
}

/** The row of actions above a list or a form section. */
export function ActionBar({
  disabled,
  hideTooltip,
  takeAvailableSpace = true,
  customActions = {},
  menu,
  className = '',
  ...items
}: Props) {
  const draw = (kind: ActionKind) =>
    items[kind] && (
      <ActionBarButton key={kind} kind={kind} item={items[kind]} disabled={disabled} hideTooltip={hideTooltip} />
    )
  const { left = [], right = [], hideDivider } = customActions
  return (
    <div className={`${css.bar} ${className}`} data-grow={takeAvailableSpace || undefined}>
      {doing.map(draw)}
      {left.length > 0 && !hideDivider && <i className={css.rule} />}
      <CustomActionButtons actions={left} />
      <div className={css.view} data-divided={!hideDivider || undefined}>
        {right.length > 0 && (
          <div className={css.item}>
            <CustomActionButtons actions={right} />
          </div>
        )}
        {viewing.map(draw)}
        {menu && <div className={css.item}>{menu}</div>}
      </div>
    </div>
  )
}

interface ButtonProps {
  kind: ActionKind
  item: ActionBarItem | (() => void)
  disabled?: boolean
  hideTooltip?: boolean
}

/** A button of the action bar, with its control or children. */
function ActionBarButton({ kind, item, disabled, hideTooltip }: ButtonProps) {
  const { rootRef, children, control, ...button }: ActionBarItem = typeof item === 'function' ? { onClick: item } : item
  return (
    <div className={css.item} ref={rootRef}>
      {control ??
        (kind in actionLooks && (
          <ActionIconButton
            action={kind as ActionName}
            {...button}
            disabled={button.disabled ?? disabled}
            hideTooltip={hideTooltip}
          />
        ))}
      {children}
    </div>
  )
}
