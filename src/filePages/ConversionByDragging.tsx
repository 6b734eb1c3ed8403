/*
 * Wraps a card of records so that it is both a source and a target of dragging. A press notes the
 * record under the pointer, the drag item is built from it, and a card reads the current item from
 * the drag layer to decide which overlay it shows. The drop relies on the same decision, asks the
 * user for confirmation and then calls the conversion to this card's kind. Two refs hold the
 * pressed record and the running conversions, because event handlers need their present value and
 * not that of an earlier render.
 */
import { CircleAlert } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { notify } from '../core/notify.ts'
import { usePermissions } from '../data/permissions.ts'
import { entityName, useT } from '../i18n/texts.ts'
import { useDrag, useDragLayer, useDrop } from '../lib/dragging.ts'
import { useErpObjectConversion } from '../masks/record/conversion.ts'
import type { DocumentKind } from '../model/documentKinds.ts'
import type { EntityType } from '../model/index.ts'
import { descriptionOf, recordKinds } from '../model/kinds.ts'
import { DragItemType, type FileCardDragItem } from '../tables/grid/dragItems.ts'
import { useDialogs } from '../ui/layers/dialogs.tsx'
import { ConvertIcon } from '../ui/look/icons.tsx'
import { useEmptyDragPreview } from '../ui/look/useEmptyDragPreview.ts'
import { LoadingLine } from '../ui/waiting/Spinner.tsx'
import type { CardRecord } from '../widgets/CardWidget.tsx'
import css from './ConversionByDragging.module.css'

type Dragged = FileCardDragItem & { entity: DocumentKind; isClosed?: boolean }

interface Props {
  entity: EntityType
  records: readonly CardRecord[]
  /** Renders the card with an overlay, which is visible while a document is being dragged. */
  children: (overlay: ReactNode) => ReactNode
}

/** Dropping a document on the card of another kind converts it. Dropping it on its own card copies it. */
export function ConversionByDragging({ entity, records, children }: Props) {
  const t = useT()
  const { confirm } = useDialogs()
  const dragged: Dragged | null = useDragLayer((monitor) =>
    monitor.getItemType() === DragItemType.FILE_CARD ? monitor.getItem() : null,
  )
  // Used for the overlay and for canDrop, so that what the card shows and what it accepts cannot
  // differ. The results undefined and false both mean that no overlay appears.
  const answerTo = (dragged: Dragged | null) =>
    !dragged
      ? undefined
      : dragged.entity === entity || recordKinds[dragged.entity].convertsTo.some((target) => target === entity)
        ? 'takes'
        : // Users often drag an offer to a purchase document, so the card shows that this is not possible.
          dragged.entity === 'offer' && descriptionOf(entity)?.isPurchase && 'refuses'
  const answer = answerTo(dragged)
  const convert = useErpObjectConversion(entity as DocumentKind)
  const mayConvert = usePermissions().untypedPermissions(entity).canConvert()
  // A kind without targets cannot be dragged at all, so its documents cannot be copied by a drop
  // on their own card either.
  const canDrag = !!descriptionOf(entity)?.convertsTo?.length && mayConvert
  const pressed = useRef<CardRecord>(undefined)
  // Holds keys such as "offer 12". It is a set because conversions of different documents can
  // overlap; the loading line stays until the last of them has ended.
  const converting = useRef(new Set<string>())
  const [isConverting, setConverting] = useState(false)
  const [, drag, preview] = useDrag(
    () => ({
      type: DragItemType.FILE_CARD,
      item: () => {
        // The assertion relies on canDrag below, which refuses to start without a pressed record.
        const { id, number, contractNumber, isClosed } = pressed.current!
        return { entity, id, number: contractNumber ?? number, isClosed }
      },
      canDrag: () => !!pressed.current,
    }),
    [entity],
  )
  useEmptyDragPreview(preview)
  const make = async ({ entity: source, id, number, isClosed }: Dragged) => {
    const key = `${source} ${id}`
    // If the server answered while the user is asked again, their answer would create a second document.
    if (converting.current.has(key)) return
    // Copying a closed document on its own card needs no warning. Only its conversion to another
    // kind does, and then the confirm button is not focused, so that Enter does not confirm it by
    // accident.
    const isFinished = source !== entity && isClosed
    const isSure = await confirm({
      title: t('DIALOG.CONVERT.TITLE'),
      description: isFinished ? t('COMMON.CONVERT_FINISHED', { numbers: String(number) }) : t('DIALOG.CONVERT.MESSAGE'),
      cancelLabel: t('MFA.CANCEL'),
      confirmLabel: t('MASK.CONVERT'),
      confirmFocused: !isFinished,
    })
    if (!isSure) return
    // The key is set after the consent, so a cancelled question leaves nothing to clear.
    converting.current.add(key)
    setConverting(true)
    // The cleanup also runs if the conversion fails. Otherwise the document would stay blocked and
    // the loading line would remain.
    const made = await convert({ source, ids: [id], isRepeated: isFinished }).finally(() => {
      converting.current.delete(key)
      setConverting(converting.current.size > 0)
    })
    for (const text of made?.refusals ?? []) notify({ text, variant: 'error' })
  }
  const [{ isOver }, drop] = useDrop<Dragged, unknown, { isOver: boolean }>(
    () => ({
      accept: DragItemType.FILE_CARD,
      canDrop: (dragged) => answerTo(dragged) === 'takes',
      drop: (dragged) => void make(dragged),
      collect: (monitor) => ({ isOver: monitor.isOver() }),
    }),
    [entity, convert],
  )
  const name = entityName(entity)
  return (
    <div
      ref={(element) => void drop(canDrag ? drag(element) : element)}
      className={css.card}
      onPointerDown={({ target }) => {
        const row = (target as Element).closest('[data-record]')
        // Ids can be numbers while the attribute is text, so both are compared as text. A press
        // beside the rows finds no record and clears the ref, which prevents a drag.
        pressed.current = records.find(({ id }) => String(id) === row?.getAttribute('data-record'))
      }}
    >
      {children(
        <>
          {isConverting && <LoadingLine className={css.progress} label={t('DIALOG.CONVERT.TITLE')} />}
          {answer && (
            <div className={css.overlay} data-over={isOver || undefined}>
              {answer === 'takes' ? <ConvertIcon /> : <CircleAlert aria-hidden />}
              {answer === 'refuses'
                ? t('DRAG.NO_PERMISSON_TO', { target: name })
                : t(dragged!.entity === entity ? 'COMMON.DUPLICATE' : 'COMMON.CONVERT_TO')}
              {answer === 'takes' && <strong>{name}</strong>}
            </div>
          )}
        </>,
      )}
    </div>
  )
}
