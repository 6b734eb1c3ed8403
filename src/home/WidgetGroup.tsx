import type { HomeWidget, HomeWidgetDefinition } from '../core/settings/catalogue.ts'
import { TenantLink } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import type { RecordKind } from '../model/kinds.ts'
import { ToolbarMenu } from '../ui/layers/ToolbarMenu.tsx'
import { TitledDivider } from '../ui/look/TitledDivider.tsx'
import { Count } from '../widgets/Count.tsx'
import { WidgetCard } from '../widgets/WidgetCard.tsx'
import { entityOf, homeWidgetTitle, linkOf, useWidgetRecords } from './entityWidgets.ts'
import { useWidgetMenu, type WidgetActions } from './useWidgetMenu.ts'
import css from './widgets.module.css'

interface Props extends WidgetActions {
  title?: string
  /** In the displayed order. */
  widgets: readonly HomeWidget[]
}

/** Several lists in one card. Shows only the number of records of each. */
export function WidgetGroup({ title, widgets, ...actions }: Props) {
  const t = useT()
  return (
    <WidgetCard title={title || t('COMMON.GROUP')} actions={<ToolbarMenu quiet sections={[useWidgetMenu(actions)]} />}>
      <ul className={css.group}>
        {widgets.map((widget) => {
          const { id, type, title, definition = {} } = widget
          if (type === 'divider')
            return (
              <li key={id}>
                <TitledDivider title={title} horizontalPadding />
              </li>
            )
          const entity = entityOf(widget)
          return (
            entity && (
              <li key={id}>
                <Entry title={homeWidgetTitle(widget)} entity={entity} definition={definition} />
              </li>
            )
          )
        })}
      </ul>
    </WidgetCard>
  )
}

interface EntryProps {
  title: string
  entity: RecordKind
  definition: HomeWidgetDefinition
}

function Entry({ title, entity, definition }: EntryProps) {
  const { total, pending, failed, refetch } = useWidgetRecords(entity, definition, 1)
  return (
    <TenantLink to={linkOf(entity, definition)}>
      <span title={title}>{title}</span>
      <Count of={total} pending={pending} failed={failed} onTryAgain={refetch} />
    </TenantLink>
  )
}
