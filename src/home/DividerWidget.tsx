import { ToolbarMenu } from '../ui/layers/ToolbarMenu.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { useWidgetMenu, type WidgetActions } from './useWidgetMenu.ts'
import css from './widgets.module.css'

interface Props extends WidgetActions {
  title?: string
}

/** A line with a title, to keep widgets apart. */
export function DividerWidget({ title, ...actions }: Props) {
  return (
    <div className={css.divider}>
      <TitledDivider title={title} />
      <ToolbarMenu sections={[useWidgetMenu(actions)]} />
    </div>
  )
}
