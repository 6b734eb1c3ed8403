import { type ActionName, actionLooks, type UnnamedAction } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import css from './ActionBar.module.css'

export interface ActionBarItem extends UnnamedAction {
  dataTestId?: string
}

interface Props extends Partial<Record<ActionName, ActionBarItem | (() => void)>> {
  /** Disables all actions that do not define it themselves. */
  disabled?: boolean
}

/** The actions above a table in a form. */
export const ActionBar = ({ disabled, ...items }: Props) => (
  <div className={css.bar}>
    {(Object.keys(actionLooks) as ActionName[]).map((action) => {
      const item = items[action]
      return (
        item && (
          <ActionIconButton
            key={action}
            action={action}
            disabled={disabled}
            {...(typeof item === 'function' ? { onClick: item } : item)}
          />
        )
      )
    })}
  </div>
)
