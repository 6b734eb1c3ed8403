import type { HomeWidget } from '../core/settings/catalogue.ts'
import { usePermissions } from '../data/permissions.ts'
import type { RecordKind } from '../model/kinds.ts'
import { ToolbarMenu } from '../ui/layers/ToolbarMenu.tsx'
import { maskPath } from '../ui/screens/openMask.tsx'
import { type CardRecord, CardWidget } from '../widgets/CardWidget.tsx'
import type { WidgetState } from '../widgets/WidgetCard.tsx'
import { cardColumnsOf, homeWidgetTitle, linkOf, useWidgetRecords } from './entityWidgets.ts'
import { useWidgetMenu, type WidgetActions } from './useWidgetMenu.ts'

interface Props extends WidgetState, WidgetActions {
  widget: HomeWidget
  entity: RecordKind
  /** The number of records that fit. */
  maxRows: number
}

const none = {}

/** The latest records of a list with the user's filters. */
export function EntityListWidget({ widget, entity, maxRows, onEdit, onRemove, ...state }: Props) {
  const { definition = none } = widget
  const { data, total, failed, pending, refetch } = useWidgetRecords(entity, definition, maxRows)
  const { canAdd } = usePermissions().untypedPermissions(entity)
  const listHref = linkOf(entity, definition)
  // The address of the list contains the document class, which a new document takes over.
  const [list = ''] = listHref.split('?')
  const formOf = (id?: CardRecord['id']) => maskPath(list, { entity, id })
  return (
    <CardWidget
      title={homeWidgetTitle(widget)}
      entity={entity}
      columns={cardColumnsOf(entity)}
      items={data.filter((record) => record !== null) as CardRecord[]}
      maxRows={maxRows}
      totalCount={total}
      pending={pending}
      failed={failed}
      onTryAgain={refetch}
      listHref={listHref}
      newHref={canAdd() ? formOf() : undefined}
      getItemHref={({ id }) => formOf(id)}
      actions={<ToolbarMenu quiet sections={[useWidgetMenu({ onEdit, onRemove })]} />}
      {...state}
    />
  )
}
