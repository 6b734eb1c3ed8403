import { Pause, Play, Square } from 'lucide-react'
import { DateTime } from 'luxon'
import { type ReactNode, useState } from 'react'
import { useWorkDayHours } from '../../core/settings/workDayHours.ts'
import { useUser } from '../../core/user.tsx'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { startTypingAhead } from '../../ui/screens/useTypedAhead.ts'
import { lazyDialog } from '../../ui/waiting/lazy.tsx'
import { earliestStamp, suggestTrackerDialogTime, type TimeTrackerState } from './presence.ts'
import type { Stamp, TimeTracker } from './useTimeTracker.ts'

const DateTimeConfirmDialog = lazyDialog(() => import('./DateTimeConfirmDialog.tsx'), 'DateTimeConfirmDialog')

const icons = { start: Play, resume: Play, pause: Pause, stop: Square }
const buttons: Record<TimeTrackerState, Partial<Record<Stamp, TextKey>>> = {
  initial: { start: 'TIME_TRACKER.BUTTONS.START' },
  stopped: { start: 'TIME_TRACKER.BUTTONS.CONTINUE' },
  running: { stop: 'TIME_TRACKER.BUTTONS.STOP', pause: 'TIME_TRACKER.BUTTONS.PAUSE' },
  paused: { resume: 'TIME_TRACKER.BUTTONS.UNPAUSE' },
}

interface StampButton {
  stamp: Stamp
  title: string
  icon: ReactNode
  disabled: boolean
  onClick: (event: { detail: number }) => void
}

/**
 * The buttons for the stamps that are possible now. Users who may change their own times are asked for the time when
 * they come or go; all other stamps are sent at once.
 */
export function useStampButtons({ result, isStamping, stamp }: TimeTracker): StampButton[] {
  const t = useT()
  const rights = useUser()?.benutzerRechte
  const mayChoose = hasUserRight(UserRight.KommtGehtZeitenAendernEigene, rights)
  const mayPause = hasUserRight(UserRight.PausenStempeln, rights)
  const { workDayEnd } = useWorkDayHours()
  const { open, close } = useDialogs()
  const [isAsking, setAsking] = useState(false)
  if (!result) return []

  const ask = (kind: 'start' | 'stop') => {
    // The time can be typed right after the click.
    startTypingAhead()
    setAsking(true)
    const end = () => {
      close(id)
      setAsking(false)
    }
    const { id } = open(DateTimeConfirmDialog, {
      kind,
      defaultValue: suggestTrackerDialogTime(result, workDayEnd),
      earliest: earliestStamp(result),
      // The date can only be changed after a forgotten check-out on another day.
      allowChangeDate: result.state === 'running' && !result.presentSince?.hasSame(DateTime.now(), 'day'),
      onCancel: end,
      onConfirm: (at: DateTime) => {
        end()
        void stamp(kind, at)
      },
    })
  }
  return (Object.entries(buttons[result.state]) as [Stamp, TextKey][])
    .filter(([kind]) => kind !== 'pause' || mayPause)
    .map(([kind, title]) => {
      const Icon = icons[kind]
      const isAsked = mayChoose && (kind === 'start' || kind === 'stop')
      return {
        stamp: kind,
        title: t(title),
        icon: <Icon size={16} fill="currentColor" aria-hidden />,
        disabled: isStamping || isAsking,
        onClick: ({ detail }) => {
          // Ignores the second click of a double click. The first may have hit another button in this place, such as
          // one that saves a form.
          if (detail > 1) return
          if (isAsked) ask(kind)
          else void stamp(kind)
        },
      }
    })
}
