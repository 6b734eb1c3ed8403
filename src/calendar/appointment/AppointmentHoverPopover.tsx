/*
 * Renders a floating card for the hovered appointment into the body, next to the element under the
 * pointer. `HoverCard` picks the lines to show from the three flags, and a layout effect then
 * positions the finished card through `place`. Inside it, `People` measures its own row to decide
 * how many avatars fit. Nothing is rendered once the target has left the page, since a detached
 * element has no position to anchor to.
 */
import { LockKeyhole } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useT } from '../../i18n/texts.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { Chip } from '../../ui/look/Chip.tsx'
import { TeamsMeetingIcon } from '../../ui/look/icons.tsx'
import { useResizeObserver } from '../../ui/look/useResizeObserver.ts'
import type { AppointmentCard } from '../data/appointments.ts'
import { CalendarUserAvatar } from '../page/CalendarUserAvatar.tsx'
import css from './AppointmentHoverPopover.module.css'

export interface HoveredAppointment {
  appointment: AppointmentCard
  /** The formatted start and end. */
  startEndTime: string
  /** The element under the pointer. */
  target: HTMLElement
}

interface Props {
  hovered: HoveredAppointment | null | undefined
  showBusinesspartner: boolean
  showProject: boolean
  showNote: boolean
}

/** The details of an appointment while the pointer is over it. */
export const AppointmentHoverPopover = ({ hovered, ...shown }: Props) =>
  hovered?.target.isConnected && createPortal(<HoverCard {...hovered} {...shown} />, document.body)

function HoverCard({ appointment, startEndTime, target, ...shown }: HoveredAppointment & Omit<Props, 'hovered'>) {
  const t = useT()
  const card = useRef<HTMLDivElement>(null)
  const { title, privat, meetingUrl, businessPartner, project, note } = appointment
  // Runs after the card is in the page, because `place` needs its height, but before the browser
  // paints, so the card is not seen jumping. It runs again only for another target.
  useLayoutEffect(() => place(card.current!, target.getBoundingClientRect()), [target])
  const partner = shown.showBusinesspartner ? businessPartner?.data : undefined
  // Anything but a customer becomes a supplier here, even a missing company, but the label is used
  // only when there is a partner.
  const partnerKind = businessPartnerEntity(businessPartner) === 'customer' ? 'COMMON.CUSTOMER' : 'COMMON.SUPPLIER'
  const shownProject = shown.showProject ? project : undefined
  return (
    <div ref={card} role="tooltip" className={css.card}>
      <div className={css.head}>
        <div>
          <b>{title}</b>
          <p>{startEndTime}</p>
        </div>
        {privat && <LockKeyhole size={18} aria-label={t('COMMON.PRIVATE_APPOINTMENT')} />}
        {meetingUrl && <TeamsMeetingIcon width={20} height={20} title={t('COMMON.TEAMS_TERMIN')} />}
      </div>
      {(partner || shownProject) && (
        <dl>
          {partner && <Line label={t(partnerKind)} text={partner.name} />}
          {shownProject && <Line label={t('COMMON.PROJECT')} text={shownProject.name} />}
        </dl>
      )}
      <People attendees={appointment.appointmentAttendeeList} />
      {shown.showNote && note && (
        <div>
          {(note as string)
            .split(/\r?\n/)
            .slice(0, 3)
            .map((line, index) => (
              <p key={index}>{line}</p>
            ))}
        </div>
      )}
    </div>
  )
}

const Line = ({ label, text }: { label: string; text: string }) => (
  <div>
    <dt>{label}:</dt> <dd>{text}</dd>
  </div>
)

const AVATAR = 32
const SHOWN_THINGS = 2

/** Shows as many colleagues as fit beside the resources. */
function People({ attendees }: { attendees: AppointmentCard['appointmentAttendeeList'] }) {
  const row = useRef<HTMLDivElement>(null)
  const things = useRef<HTMLDivElement>(null)
  // Starts at 0, so until the first measurement all users are counted in the "+n" label.
  const [room, setRoom] = useState(0)
  // Takes off the resources and a gap of 12, then keeps one place back for the "+n" label. With a
  // row of 384 and resources of 160, 212 / 32 gives 6, so 5 avatars are shown, and 8 users end in
  // "+3".
  useResizeObserver(row, ({ contentRect }) =>
    setRoom(Math.floor((contentRect.width - things.current!.offsetWidth - 12) / AVATAR) - 1),
  )
  // An attendee with a resource counts only as a resource. Those with neither user nor resource,
  // such as mere contacts, are left out.
  const users = attendees.flatMap(({ user, ressource }) => (ressource ? [] : (user ?? [])))
  const resources = attendees.flatMap(({ ressource }) => ressource ?? [])
  if (!users.length && !resources.length) return null
  // `room` can be negative in a narrow row. Without the clamp the count would exceed the number of
  // users, and `slice` would cut from the end.
  const others = users.length - Math.max(0, room)
  return (
    <div ref={row} className={css.people}>
      {users.slice(0, Math.max(0, room)).map(({ id }) => (
        <CalendarUserAvatar key={id} userId={id} size="l" />
      ))}
      {others > 0 && <span className={css.more}>+{others}</span>}
      <div ref={things} className={css.things}>
        {resources.slice(0, SHOWN_THINGS).map(({ id, displayName }) => (
          <Chip key={id} label={displayName} />
        ))}
        {resources.length > SHOWN_THINGS && <Chip label={`+${resources.length - SHOWN_THINGS}`} />}
      </div>
    </div>
  )
}

/** The width of the card including its distance to the appointment. */
const REACH = 416

/** Places the card on the right, or on the left if there is not enough room. Keeps it inside the window. */
function place(card: HTMLElement, anchor: DOMRect) {
  // In a window 1400 wide, an appointment ending at 900 leaves 500, so the card goes right, to
  // 908. One from 950 to 1100 leaves only 300, so the card starts at 950 - 416 + 8 = 542.
  const isRight = innerWidth - anchor.right > REACH
  const left = isRight ? anchor.right + 8 : anchor.left - REACH + 8
  card.style.left = `${Math.max(8, left)}px`
  // With a window height of 800 and a card of 300, an anchor at 600 is pulled up to 492. The outer
  // `Math.max` wins for a card taller than the window, so its top stays visible.
  card.style.top = `${Math.max(8, Math.min(anchor.top, innerHeight - card.offsetHeight - 8))}px`
}
