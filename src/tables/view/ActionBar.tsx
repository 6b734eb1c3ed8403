import { type ActionName, actionLooks, type UnnamedAction } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import css from './ActionBar.module.css'

export interface ActionBarItem extends UnnamedAction {
  dataTestId?: string
  autoFocus?: boolean
}

interface Props extends Partial<Record<ActionName, ActionBarItem | (() => void)>> {
  /** Disables all actions that do not define it themselves. */
  disabled?: boolean
}

/** "Add" stands at the right end, as in lists, so that it stays there when a row is selected. */
const names = (Object.keys(actionLooks) as ActionName[]).toSorted((a, b) => Number(a === 'add') - Number(b === 'add'))

/** The actions above a table in a form. */
export const ActionBar = ({ disabled, ...items }: Props) => (
  <div className={css.bar}>
    {names.map((action) => {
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
