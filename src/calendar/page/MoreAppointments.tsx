import { useState } from 'react'
import { Popover } from '../../ui/Popover.tsx'
import { AgendaList } from './Agenda.tsx'
import type { ShownAppointment } from './appointmentCards.ts'
import css from './MoreAppointments.module.css'

interface Props {
  onOpen: (shown: ShownAppointment) => void
}

/** The appointments for which a day of the month had no room, at the place that stands for them. */
export function useMoreAppointments({ onOpen }: Props) {
  const [more, setMore] = useState<{ appointments: readonly ShownAppointment[]; anchor: HTMLElement }>()
  const [isOpen, setIsOpen] = useState(false)
  return {
    openMore: (appointments: readonly ShownAppointment[], anchor: HTMLElement) => {
      setMore({ appointments, anchor })
      setIsOpen(true)
    },
    popover: (
      <Popover
        open={isOpen}
        anchorEl={more?.anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        onClose={() => setIsOpen(false)}
      >
        <div className={css.more}>
          <AgendaList
            appointments={more?.appointments ?? []}
            onOpen={(shown) => {
              setIsOpen(false)
              onOpen(shown)
            }}
          />
        </div>
      </Popover>
    ),
  }
}
