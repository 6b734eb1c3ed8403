import type { ReactNode, Ref } from 'react'
import { type ActionName, actionLooks, type Deed } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import css from './ActionBar.module.css'
import { CustomActionButtons } from './customActions.tsx'
import type { CustomActions } from './types.ts'

/** These actions come first. Those that change only the view are at the right end. */
const doing = ['add', 'edit', 'call', 'open', 'remove', 'download', 'share', 'convert', 'clone'] as const
const viewing = ['filter', 'group', 'search', 'layout', 'columns'] as const
type ActionKind = ActionName | (typeof viewing)[number]

export interface ActionBarItem extends Deed {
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
  customActions?: CustomActions
  /** Shown at the right end. */
  menu?: ReactNode
}

/** The row of actions above a list or a form section. */
export function ActionBar({ disabled, customActions = {}, menu, ...items }: Props) {
  const draw = (kind: ActionKind) =>
    items[kind] && <ActionBarButton key={kind} kind={kind} item={items[kind]} disabled={disabled} />
  const { left = [], hideDivider } = customActions
  return (
    <div className={css.bar}>
      {doing.map(draw)}
      {left.length > 0 && !hideDivider && <i className={css.rule} />}
      <CustomActionButtons actions={left} />
      <div className={css.view} data-divided={!hideDivider || undefined}>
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
}

/** A button of the action bar, with its control or children. */
function ActionBarButton({ kind, item, disabled }: ButtonProps) {
  const { rootRef, children, control, ...button }: ActionBarItem = typeof item === 'function' ? { onClick: item } : item
  return (
    <div className={css.item} ref={rootRef}>
      {control ??
        (kind in actionLooks && (
          <ActionIconButton action={kind as ActionName} {...button} disabled={button.disabled ?? disabled} />
        ))}
      {children}
    </div>
  )
}
