/*
 * Shows the facts of one appointment in a dialog, with buttons to duplicate or edit it and links
 * to related records. The outer component holds on to the last appointment and gives it to
 * `Preview`, which swaps the card for its current state before rendering. Each fact may carry an
 * action, and the link components render nothing if the program has no screen for the target.
 * Duplicating closes the dialog on success, while editing is left to the caller.
 */
import { Copy, ExternalLink } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import { useAppSnackbar } from '../../core/notify.ts'
import { useDuplicateEntity } from '../../data/deleting.ts'
import { usePermissions } from '../../data/permissions.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useLastDefined } from '../../lib/useLastDefined.ts'
import type { EntityType } from '../../model/index.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { dedupeAttendees } from '../../records/attendees.ts'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../../ui/buttons/iconButtons.tsx'
import { useCall } from '../../ui/call/useCall.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { maskPath } from '../../ui/screens/openMask.tsx'
import { useScreens } from '../../ui/screens/screens.tsx'
import { type AppointmentCard, useCurrentAppointment } from '../data/appointments.ts'
import css from './appointment.module.css'

interface Props {
  appointment: AppointmentCard | null | undefined
  open: boolean
  onClose: () => void
  onEditClick: () => void
}

/** Shows the details of an appointment. */
export function AppointmentPreviewDialog({ appointment, open, ...preview }: Props) {
  const id = useId()
  // Keeps the content while the dialog fades out.
  const shown = useLastDefined(appointment ?? undefined)
  // Stays closed until there has been an appointment, even if `open` is set. Afterwards `open`
  // alone decides, since `shown` keeps its last value.
  return (
    <BareDialog
      open={open && !!shown}
      onClose={preview.onClose}
      aria-labelledby={id}
      slotProps={{ paper: { className: css.dialog } }}
    >
      {shown && <Preview titleId={id} appointment={shown} {...preview} />}
    </BareDialog>
  )
}

/**
 * The intersection narrows `appointment` to a card that is neither null nor undefined, so
 * `Preview` needs no check.
 */
type PreviewProps = Omit<Props, 'open'> & { appointment: AppointmentCard; titleId: string }

function Preview({ appointment: card, titleId, onClose, onEditClick }: PreviewProps) {
  const t = useT()
  // Everything below reads this value and not `card`, otherwise the dialog could mix two states of
  // the same appointment.
  const appointment = useCurrentAppointment(card)
  const { startDate, endDate, isWholeDay, city, businessPartner, contact, project, note } = appointment
  const { contract, deliveryNote } = appointment
  // The company sits one level down, and `data` can be missing even if `businessPartner` is set.
  // The label, the link and the call button therefore all test `partner`.
  const partner = businessPartner?.data
  const call = useCall()
  // Place and note vanish when empty, while the other facts stay and show a dash. The call button
  // needs both a contact and a company, as the call is made with both. Each attendee is listed by
  // the first name found, in the order user, contact, company, resource, and entries without any
  // name are dropped before joining, so no stray commas appear.
  return (
    <>
      <header className={css.dialogHead}>
        <CloseButton hideTooltip onClick={onClose} />
        <h2 id={titleId}>{appointment.title}</h2>
        <DuplicateButton id={appointment.id} onDone={onClose} />
        <EditButton appointment={appointment} onClick={onEditClick} />
      </header>
      <dl className={css.facts}>
        <Fact label={t('COMMON.TIMESPAN')}>
          {formatDateTime(startDate, 'PERIOD', { periodEnd: endDate, isWholeDay: !!isWholeDay })}
        </Fact>
        {city && <Fact label={t('INPUTS.PLACE')}>{city}</Fact>}
        <Fact
          label={t('COMMON.BUSINESS_PARTNER', { context: partner ? businessPartner.businessPartnerType : undefined })}
          action={partner && <FileLink entity={businessPartnerEntity(partner)} id={partner.id} />}
        >
          {partner?.name}
        </Fact>
        <Fact
          label={t('COMMON.CONTACT')}
          action={
            contact &&
            partner && (
              <ActionIconButton
                action="call"
                iconSize={18}
                size="small"
                onClick={() => call({ partner: { entity: businessPartnerEntity(partner), ...partner }, contact })}
              />
            )
          }
        >
          {contact?.displayName}
        </Fact>
        <Fact label={t('COMMON.PROJECT')} action={project && <FileLink entity="project" id={project.id} />}>
          {project?.name}
        </Fact>
        <Fact
          label={t('COMMON.DELIVERYNOTE')}
          action={deliveryNote && <DocumentLink entity="deliveryNote" id={deliveryNote.id} />}
        >
          {deliveryNote && numbered(deliveryNote.number, deliveryNote.note)}
        </Fact>
        <Fact label={t('COMMON.CONTRACT')} action={contract && <DocumentLink entity="contract" id={contract.id} />}>
          {contract && numbered(contract.contractNumber, contract.note)}
        </Fact>
        <Fact label={t('COMMON.PARTICIPANT')}>
          {dedupeAttendees(appointment.appointmentAttendeeList)
            .map(
              ({ user, contact, businessPartner, ressource }) =>
                user?.displayName ?? contact?.displayName ?? businessPartner?.data?.name ?? ressource?.displayName,
            )
            .filter(Boolean)
            .join(', ')}
        </Fact>
      </dl>
      {note && (
        <section className={css.note}>
          <h3>{t('COMMON.NOTE')}:</h3>
          <p>{note}</p>
        </section>
      )}
    </>
  )
}

/** Skips missing parts, because not every document has a note. */
const numbered = (...parts: unknown[]) => parts.filter(Boolean).join(' | ')

/**
 * Uses `||` for the dash, because an empty attendee list arrives as an empty string and not as
 * null. The title repeats the text, so it can be read in full on hover.
 */
function Fact({ label, action, children }: { label: string; action?: ReactNode; children?: string | null }) {
  return (
    <>
      <dt>{label}:</dt>
      <dd title={children ?? undefined}>
        {action}
        <span>{children || '-'}</span>
      </dd>
    </>
  )
}

/** A link to the file of a company or project. */
function FileLink({ entity, id }: { entity: EntityType; id: number }) {
  const t = useT()
  // Without a path there is no link, and the fact shows only its text.
  const path = useScreens().recordPath(entity, id)
  return (
    path && (
      <IconButtonWithTooltip
        icon={<ExternalLink size={18} />}
        size="small"
        tooltip={t('ATTACHMENTS.OPEN')}
        href={path}
      />
    )
  )
}

/** Opens a document over the calendar. */
function DocumentLink({ entity, id }: { entity: EntityType; id: number }) {
  const t = useT()
  // Without a mask for this kind of document the link would lead nowhere. The hooks above and in
  // the condition run on each render, so returning early is allowed here.
  if (!useScreens().masks[entity]) return null
  return (
    <IconButtonWithTooltip
      icon={<ExternalLink size={18} />}
      size="small"
      tooltip={t('ATTACHMENTS.OPEN')}
      href={maskPath(`/more/entity/${entity}`, { entity, id })}
      target="_blank"
      rel="noopener"
    />
  )
}

/**
 * Copies the stored appointment by its id and reports the outcome in a snackbar.
 */
function DuplicateButton({ id, onDone }: { id: number; onDone: () => void }) {
  const t = useT()
  const duplicate = useDuplicateEntity()
  const { enqueueSnackbar } = useAppSnackbar()
  const mayAdd = usePermissions().permissions.appointment.canAdd()
  // Blocks further clicks while a copy is being made, as each one would create another
  // appointment.
  const [isRunning, setRunning] = useState(false)
  const run = async () => {
    setRunning(true)
    try {
      // A refusal comes back as a text to show and not as an exception, so there are two ways to
      // fail. Both leave the dialog open.
      const objection = await duplicate({ entity: 'appointment', id })
      if (objection) return enqueueSnackbar(objection, { variant: 'error' })
      enqueueSnackbar(t('CALENDAR.DUPLICATED'), { variant: 'success' })
      // Closes the dialog only after success.
      onDone()
    } catch {
      // The GraphQL client has already shown a message.
    } finally {
      // Also runs after the early return above, so the button is usable again after a refusal.
      setRunning(false)
    }
  }
  // The reason is given only for the missing right. While a copy is running the button is disabled
  // without one.
  return (
    <IconButtonWithTooltip
      icon={<Copy size={20} />}
      tooltip={t('COMMON.DUPLICATE')}
      disabled={!mayAdd || isRunning}
      disableReason={mayAdd ? undefined : t('RIGHTS.MISSING')}
      onClick={() => void run()}
    />
  )
}

/** Disabled only for private appointments that the user may not change. The form checks all other rights. */
function EditButton({ appointment, onClick }: { appointment: AppointmentCard; onClick: () => void }) {
  const t = useT()
  // Judged for this very appointment, unlike `canAdd`, which takes no record. For example, without
  // the right the button is disabled for a private appointment but still opens the form for any
  // other.
  const mayEdit = usePermissions().permissions.appointment.canEdit(appointment)
  return (
    <ActionIconButton
      action="edit"
      disabled={!!appointment.privat && !mayEdit}
      disableReason={t('COMMON.PRIVATE_APPOINTMENT')}
      onClick={onClick}
    />
  )
}
