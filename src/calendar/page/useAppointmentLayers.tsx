/*
 * Holds the state of everything that floats above the calendar and returns it as one node,
 * together with the functions that the calendar calls to open it. Hovering starts a timer that
 * shows the details; opening an appointment cancels that and replaces the list of further
 * appointments with the preview. From the preview or the small form, the user can go on to the
 * full mask. Closed layers keep their content, so being closed and being empty are separate states
 * here.
 */
import type { DateTime } from 'luxon'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useLanguage, useT } from '../../i18n/texts.ts'
import type { ValuesOf } from '../../masks/record/values.ts'
import button from '../../ui/buttons/button.module.css'
import { Popover } from '../../ui/layers/Popover.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { startTypingAhead } from '../../ui/screens/useTypedAhead.ts'
import { Loadable, screenImport } from '../../ui/waiting/lazy.tsx'
import { AppointmentHoverPopover, type HoveredAppointment } from '../appointment/AppointmentHoverPopover.tsx'
import css from './Agenda.module.css'
import { AgendaList } from './Agenda.tsx'
import { timeText } from './AppointmentTile.tsx'
import type { ShownAppointment } from './appointmentCards.ts'

/**
 * Both dialogs are loaded on demand, which keeps their code out of the calendar's own.
 */
const AppointmentPreviewDialog = Loadable(
  screenImport(() => import('../appointment/AppointmentPreviewDialog.tsx'), 'AppointmentPreviewDialog'),
)
const QuickCreateAppointmentDialog = Loadable(
  screenImport(() => import('../appointment/QuickCreateAppointmentDialog.tsx'), 'QuickCreateAppointmentDialog'),
)

/** The small form of an appointment that the user has drawn. */
interface Drawn {
  /**
   * Identifies the form to React, so that each drawn appointment gets a fresh dialog.
   */
  key: number
  template: ValuesOf<'appointment'>
  /**
   * A closed form stays in the list until the next one is created.
   */
  isOpen: boolean
}

/** Some or all appointments of a day. */
interface More {
  appointments: readonly ShownAppointment[]
  anchor: HTMLElement
  /** Shown above the appointments. */
  day?: DateTime
  /**
   * Without it, the list has no button for a new appointment.
   */
  onCreate?: () => void
}

/** In ms, so that nothing opens while the pointer only passes over an appointment. */
const HOVER_DELAY = 500

/**
 * The layers over the calendar: the details on hover, the preview, the form of a new appointment, and the appointments
 * that did not fit.
 */
export function useAppointmentLayers() {
  const t = useT()
  const locale = useLanguage()
  const openMask = useMaskModal()
  const preview = useLayer<ShownAppointment>()
  const [drawn, setDrawn] = useState<readonly Drawn[]>([])
  const more = useLayer<More>()
  const [hovered, setHovered] = useState<HoveredAppointment>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Stops a pending hover from setting state after the calendar has gone.
  useEffect(() => () => clearTimeout(timer.current), [])

  // Call it without an appointment when the pointer leaves. Each call first drops the old timer
  // and card, so at most one is pending. Nothing opens over an open preview.
  const hover = (shown: ShownAppointment | undefined, target: HTMLElement) => {
    clearTimeout(timer.current)
    setHovered(undefined)
    if (!shown || preview.isOpen) return
    const { appointment } = shown
    timer.current = setTimeout(() => setHovered({ appointment, startEndTime: timeText(shown), target }), HOVER_DELAY)
  }
  // The timer must be cleared as well, or the hover card would appear over the preview up to half
  // a second after the click.
  const open = (shown: ShownAppointment) => {
    clearTimeout(timer.current)
    setHovered(undefined)
    more.close()
    preview.open(shown)
  }
  // The key is taken from the list before closed forms are removed. With form 1 closed, the new
  // one gets key 2; counting after the removal would give 1 again, and React would reuse the old
  // dialog with its state.
  const create = (template: ValuesOf<'appointment'>) => {
    // The code of the small form can still be loading.
    startTypingAhead()
    // The previous form can still be saving. It then stays below, in case the server refuses.
    setDrawn((all) => [
      ...all.filter(({ isOpen }) => isOpen),
      { key: (all.at(-1)?.key ?? 0) + 1, template, isOpen: true },
    ])
  }
  // Marks the form as closed rather than removing it, so its dialog stays mounted and can finish
  // closing.
  const closeDrawn = (key: number) =>
    setDrawn((all) => all.map((one) => (one.key === key ? { ...one, isOpen: false } : one)))
  // Undefined until the first preview, so the dialog is not mounted, and its code not requested,
  // before that.
  const appointment = preview.value?.appointment
  const { appointments: listed = [], anchor, day, onCreate } = more.value ?? {}
  const layers: ReactNode = (
    <>
      <HoverCard hovered={hovered} />
      {appointment && (
        <AppointmentPreviewDialog
          open={preview.isOpen}
          appointment={appointment}
          onClose={preview.close}
          onEditClick={() => {
            // The preview closes first, so that it does not stay open along with the mask.
            preview.close()
            openMask({ entity: 'appointment', id: appointment.id })
          }}
        />
      )}
      {drawn.map(({ key, template, isOpen }) => (
        <QuickCreateAppointmentDialog
          key={key}
          open={isOpen}
          template={template}
          onClose={() => closeDrawn(key)}
          onOpenMask={(presets, isTyped) => {
            // What the user has entered moves on to the mask as presets, so the small form can
            // close.
            closeDrawn(key)
            openMask({ entity: 'appointment', presets, isTyped })
          }}
        />
      ))}
      <Popover
        open={more.isOpen}
        anchorEl={anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        onClose={more.close}
      >
        <div className={css.more}>
          {day && <h2 className={text.heading4}>{day.setLocale(locale).toFormat('cccc, d. MMMM')}</h2>}
          <AgendaList appointments={listed} onOpen={open} />
          {onCreate && (
            <button
              type="button"
              className={button.text}
              onClick={() => {
                // Closes the list before the form of the new appointment opens.
                more.close()
                onCreate()
              }}
            >
              <AddIcon size={20} />
              {t('CALENDER.CREATE.APPOINTMENT')}
            </button>
          )}
        </div>
      </Popover>
    </>
  )
  return { layers, open, openMore: more.open, create, hover }
}

/** The content stays while the layer fades out. */
function useLayer<Value>() {
  // Closing changes the flag alone and leaves the value.
  const [{ isOpen, value }, set] = useState<{ isOpen: boolean; value?: Value }>({ isOpen: false })
  return {
    isOpen,
    value,
    open: (next: Value) => set({ isOpen: true, value: next }),
    // Returning the same object if the layer is already closed spares a render. That matters
    // because opening an appointment closes the list each time, open or not.
    close: () => set((old) => (old.isOpen ? { ...old, isOpen: false } : old)),
  }
}

/**
 * Reads the user's settings for the card. If hover details are switched off, nothing is drawn,
 * although the timer above still runs.
 */
function HoverCard({ hovered }: { hovered: HoveredAppointment | undefined }) {
  const isWanted = useSetting(SettingsCatalogue.calendarAppointmentShowTooltip()).value
  const showBusinesspartner = useSetting(SettingsCatalogue.calendarAppointmentTooltipShowBusinesspartner()).value
  const showProject = useSetting(SettingsCatalogue.calendarAppointmentTooltipShowProject()).value
  const showNote = useSetting(SettingsCatalogue.calendarAppointmentTooltipShowNote()).value
  return isWanted && <AppointmentHoverPopover hovered={hovered} {...{ showBusinesspartner, showProject, showNote }} />
}
