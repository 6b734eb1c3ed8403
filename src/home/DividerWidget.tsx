import { ToolbarMenu } from '../ui/layers/ToolbarMenu.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { useWidgetMenu, type WidgetActions } from './useWidgetMenu.ts'
import css from './widgets.module.css'

interface Props extends WidgetActions {
  title?: string
}

/** A line with a title that separates widgets. */
export function DividerWidget({ title, ...actions }: Props) {
  return (
    <div className={css.divider}>
      <TitledDivider title={title} />
      <ToolbarMenu quiet sections={[useWidgetMenu(actions)]} />
    </div>
  )
}
