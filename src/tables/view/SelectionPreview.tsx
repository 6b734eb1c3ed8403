import { type MouseEvent, type ReactNode, useEffect, useRef } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { menuEntries } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { EntityPreview, type PreviewProps } from '../../ui/screens/screens.tsx'
import { neighbour } from '../grid/useRowEvents.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { CustomActionIcons } from './customActions.tsx'
import css from './SelectionPreview.module.css'
import type { TableActions } from './types.ts'
import { useListActions } from './useListActions.ts'

interface Props extends Pick<PreviewProps, 'onClose' | 'onShare'> {
  actions: TableActions
}

/** The selected records of a list. On a phone what can be done with them stands at the foot, within reach of the thumb. */
export function SelectionPreview({ actions, ...preview }: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('sm')
  const { items, own, ids } = useListActions(actions, isPhone ? 'mobile' : 'preview')
  const ownIcons = <CustomActionIcons actions={own} />
  const row = useTableValue(({ shownRow }) => shownRow)
  const rows = useTableValue((table) => table.rows)
  const neighbours = [1, -1].flatMap((step) => rows[neighbour(rows, row, step) ?? -1]?.original.id ?? [])
  // Previews that show one record at a time show the first.
  const first = row ? [row.original.id] : []
  const ordered = [...first, ...ids.filter((id) => id !== row?.original.id)]
  const shown = { entity: useTable().entity!, ids: ordered, neighbours: ids.length === 1 ? neighbours : undefined }
  const { edit, convert } = actions

  const onEdit = edit && !edit.disabled ? () => edit.handler() : undefined
  const doubleClick = useDoubleClick(onEdit)
  if (!isPhone)
    return (
      <div className={css.desk} {...doubleClick}>
        <EntityPreview {...shown} {...preview} convert={convert} onEdit={onEdit} actions={ownIcons} />
      </div>
    )
  const entries = menuEntries(
    { ...items, share: preview.onShare && { onClick: preview.onShare } },
    ['share', 'export', 'remove'],
    t,
  )
  return (
    <PhonePreview
      foot={
        <>
          {ownIcons}
          {items.edit && <ActionIconButton action="edit" {...items.edit} />}
          {convert && <ConvertButton {...convert} />}
          <ToolbarMenu size="large" sections={[entries]} />
        </>
      }
    >
      <EntityPreview {...shown} onClose={preview.onClose} />
    </PhonePreview>
  )
}

/** What covers a phone's list: the record scrolls, what can be done with it stays at the foot. */
export const PhonePreview = ({ foot, children }: { foot: ReactNode; children: ReactNode }) => (
  <div className={css.phone}>
    <div className={css.record}>{children}</div>
    <div className={css.foot} role="toolbar">
      {foot}
    </div>
  </div>
)

/** The first click on a row may open the preview under the pointer: the second still means the row. */
function useDoubleClick(open: (() => void) | undefined) {
  const openedAt = useRef(0)
  useEffect(() => {
    openedAt.current = performance.now()
  }, [])
  const isMeant = ({ detail, timeStamp }: MouseEvent) => detail === 2 && timeStamp - openedAt.current < DOUBLE_CLICK
  return {
    onMouseDownCapture: (event: MouseEvent) => isMeant(event) && event.preventDefault(),
    onClickCapture: (event: MouseEvent) => {
      if (!isMeant(event)) return
      event.stopPropagation()
      event.preventDefault()
      open?.()
    },
  }
}

/** In ms, as operating systems count it. */
const DOUBLE_CLICK = 500
