import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { namedActions } from '../../ui/buttons/actions.ts'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { ConvertButton } from '../../ui/layers/ConvertPopover.tsx'
import { DOUBLE_CLICK } from '../../ui/layers/doubleClicks.ts'
import { ToolbarMenu } from '../../ui/layers/ToolbarMenu.tsx'
import { FootPlace } from '../../ui/screens/footPlace.ts'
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

/** The preview of the selected records. On a phone the actions are at the bottom, in reach of the thumb. */
export function SelectionPreview({ actions, ...preview }: Props) {
  const t = useT()
  const isPhone = !useIsScreenFrom('sm')
  const { items, own, ids } = useListActions(actions, isPhone ? 'mobile' : 'preview')
  const ownIcons = <CustomActionIcons actions={own.left} />
  const row = useTableValue(({ shownRow }) => shownRow)
  const rows = useTableValue((table) => table.rows)
  const neighbours = [1, -1].flatMap((step) => rows[neighbour(rows, row, step) ?? -1]?.original.id ?? [])
  // Previews that show one record at a time show the first.
  const first = row ? [row.original.id] : []
  const ordered = [...first, ...ids.filter((id) => id !== row?.original.id)]
  const table = useTable()
  const shown = { entity: table.entity!, ids: ordered, neighbours: ids.length === 1 ? neighbours : undefined }
  const { edit, convert } = actions
  const isOne = ids.length === 1

  const onEdit = edit && !edit.disabled ? () => edit.handler() : undefined
  const onDoubleClick = useDoubleClick(onEdit)
  if (!isPhone)
    return (
      <div className={css.desk} onDoubleClick={onDoubleClick}>
        <EntityPreview
          {...shown}
          {...preview}
          convert={convert}
          onEdit={onEdit}
          actions={
            <>
              {ownIcons}
              {isOne && items.open && <ActionIconButton action="open" {...items.open} />}
              {isOne && items.clone && <ActionIconButton action="clone" {...items.clone} />}
              {isOne && items.remove && <ActionIconButton action="remove" {...items.remove} />}
            </>
          }
        />
      </div>
    )
  const others = namedActions(
    { ...items, share: preview.onShare && { onClick: preview.onShare } },
    ['share', 'remove'],
    t,
  )
  return (
    <PhonePreview
      foot={
        <>
          {ownIcons}
          {items.open && <ActionIconButton action="open" tooltip={t('ATTACHMENTS.OPEN')} {...items.open} />}
          {items.edit && <ActionIconButton action="edit" {...items.edit} />}
          {convert && <ConvertButton {...convert} />}
          <ToolbarMenu size="large" sections={[others]} />
        </>
      }
    >
      <EntityPreview {...shown} onClose={preview.onClose} />
    </PhonePreview>
  )
}

interface PhonePreviewProps {
  foot: ReactNode
  children: ReactNode
}

/** Covers the list on a phone. The record scrolls, the actions stay at the bottom. */
export function PhonePreview({ foot, children }: PhonePreviewProps) {
  const [place, setPlace] = useState<HTMLElement | null>(null)
  return (
    <div className={css.phone}>
      <div className={css.record}>
        <FootPlace value={place}>{children}</FootPlace>
      </div>
      <div className={css.foot}>
        <div ref={setPlace} className={css.most} />
        <div className={css.actions} role="toolbar">
          {foot}
        </div>
      </div>
    </div>
  )
}

/** The first click on a row may open the preview under the pointer, so a double click here still opens the record. */
function useDoubleClick(open: (() => void) | undefined) {
  const openedAt = useRef(0)
  useEffect(() => {
    openedAt.current = performance.now()
  }, [])
  return ({ timeStamp }: MouseEvent) => {
    if (timeStamp - openedAt.current < DOUBLE_CLICK) open?.()
  }
}
