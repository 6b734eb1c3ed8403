import { Timer } from 'lucide-react'
import { useFormContext } from 'react-hook-form'
import { useT } from '../../i18n/texts.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import { useMask } from '../../masks/mask.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { useIsChanged } from '../../masks/saving/useIsDirty.ts'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { safePage } from '../../ui/richText/safeHtml.ts'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { startTypingAhead } from '../../ui/screens/useTypedAhead.ts'

/** Books the time since the user's last entry of today on the ticket. */
export function ProjectTimeButton() {
  const t = useT()
  const { isCreateMode } = useMask()
  const { getValues, trigger } = useFormContext()
  const save = useSave()
  const isChanged = useIsChanged()
  const openMask = useMaskModal()
  const book = useOneAtATime(async () => {
    // The hours can be typed right after the click, while the ticket is checked or saved.
    const typed = startTypingAhead()
    // The ticket must be stored before hours can be booked on it.
    const ticket = isCreateMode || isChanged ? await save({ stay: true }) : (await trigger()) && getValues()
    if (!ticket) return typed.end()
    openMask({
      entity: 'timeTracking',
      presets: hoursOn(ticket),
      params: { period: 'sinceLastEntry' },
      analyticsEntryPoint: 'TicketMask',
    })
  })
  return (
    <IconButtonWithTooltip
      size="large"
      icon={<Timer size={20} strokeWidth={1.75} aria-hidden />}
      tooltip={t('TICKET.TRACK_TIME')}
      onClick={() => void book()}
    />
  )
}

/** The presets of the entry. Suppliers are left out: hours are booked on customers, and one can have the same id. */
const hoursOn = ({ id, number, title, project, projectProcess, businessPartner, problemDescription }: FormValues) => ({
  ticket: { id, number, title },
  project,
  projectProcess,
  comment: plainText(problemDescription ?? ''),
  ...(businessPartner?.businessPartnerType === 'KUNDE' && { customer: businessPartner.data }),
})

/** The break in an empty paragraph adds no further line. */
const plainText = (html: string) =>
  safePage(html.replace(/(<br\b[^>]*>)?<\/(p|div|li)>|<br\b[^>]*>/gi, '$&\n')).textContent.trim()
