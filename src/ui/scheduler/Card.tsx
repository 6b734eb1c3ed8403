import type { DateTime } from 'luxon'
import { memo, type ReactNode, type Ref } from 'react'
import { hasTouchScreen } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import css from './Card.module.css'
import type { SchedulerEvent, SchedulerProps } from './types.ts'

interface CardProps<E extends SchedulerEvent> {
  event: E
  /** Never changes, as each day has its own cards. */
  day?: DateTime
  render: SchedulerProps<E>['renderEvent']
  renderButton?: SchedulerProps<E>['renderButton']
  latest: { readonly current: Pick<SchedulerProps<E>, 'onOpen' | 'onHover'> }
  ref?: Ref<HTMLDivElement & HTMLButtonElement>
}

/** Each response of the server creates new event objects, although most have not changed. */
export const Card = memo(
  function Card<E extends SchedulerEvent>({ event, day, render, renderButton, latest, ref }: CardProps<E>) {
    const button = renderButton?.(event)
    const card = (
      <button
        ref={button ? undefined : ref}
        type="button"
        className={css.card}
        onClick={() => latest.current.onOpen(event)}
        // On touch screens, a long press picks up the card, and browsers report a mouse that does not exist after a tap. A
        // card that was dropped under the pointer is not hovered.
        onPointerEnter={(pointer) =>
          pointer.pointerType !== 'touch' &&
          !hasTouchScreen() &&
          !pointer.buttons &&
          !isWhereReleased(pointer) &&
          latest.current.onHover(event, pointer.currentTarget)
        }
        onPointerDown={({ currentTarget }) => latest.current.onHover(undefined, currentTarget)}
        onPointerLeave={({ currentTarget }) => latest.current.onHover(undefined, currentTarget)}
      >
        {render(event, day)}
      </button>
    )
    if (!button) return card
    return (
      <div ref={ref} className={css.withButton}>
        {card}
        {button}
      </div>
    )
  },
  (before, now) => before.render === now.render && isSame(before.event, now.event),
) as <E extends SchedulerEvent>(props: CardProps<E>) => ReactNode

/** Where the pointer was last released. */
let released: Pick<PointerEvent, 'clientX' | 'clientY'> | undefined
addEventListener('pointerup', (pointer) => (released = pointer), { capture: true })
const isWhereReleased = ({ clientX, clientY }: typeof released & object) =>
  released?.clientX === clientX && released.clientY === clientY

const isSame = (before: SchedulerEvent, now: SchedulerEvent) => before === now || isEqual(plain(before), plain(now))
const plain = (event: SchedulerEvent) => ({ ...event, start: +event.start, end: +event.end })
