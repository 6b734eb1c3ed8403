import { Plus } from 'lucide-react'
import { cloneElement, type ReactElement, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../masks/fields/PickerField.tsx'
import { type FieldLayout, layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { MaskBaseActionButton, MaskChip } from '../../masks/frame/maskControls.ts'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { type AppointmentAttendee, attendeeKey, isResource, sortAppointmentAttendees } from '../../records/attendees.ts'
import { openByTyping } from '../../ui/fields/fieldEntry.ts'
import { ChipList } from '../../ui/look/Chip.tsx'
import { AttendeePicker, ResourcePicker, useAttendeeLabel } from './AttendeePicker.tsx'
import css from './appointment.module.css'

/** The attendees and the resources: two fields that edit one list of the form. */
export function AttendeeResourceEditor() {
  const { field } = useMaskController({ name: 'appointmentAttendeeList' })
  const businessPartner = useWatch({ name: 'businessPartner' })
  const attendees: AppointmentAttendee[] = field.value ?? []
  const resources = attendees.filter(isResource)
  const participants = attendees.filter((attendee) => !isResource(attendee))
  // The others keep their places, so that the next tap removes the right one.
  const remove = (attendee: AppointmentAttendee) => field.onChange(attendees.filter((one) => one !== attendee))
  return (
    <>
      <AttendeesField
        label="COMMON.PARTICIPANT"
        invitation="COMMON.ADD_PARTICIPANT"
        layout="full"
        error={field.error}
        value={participants}
        onChange={(chosen) => field.onChange(sortAppointmentAttendees([...resources, ...chosen]))}
        onRemove={remove}
        picker={<AttendeePicker businessPartner={businessPartner} />}
      />
      <AttendeesField
        label="COMMON.RESOURCES"
        invitation="COMMON.ADD_RESOURCE"
        layout="wide"
        error={field.error}
        value={resources}
        onChange={(chosen) => field.onChange(sortAppointmentAttendees([...participants, ...chosen]))}
        onRemove={remove}
        picker={<ResourcePicker />}
      />
    </>
  )
}

interface AttendeesFieldProps {
  label: TextKey
  /** The label of the button that replaces the empty field. */
  invitation: TextKey
  layout: FieldLayout
  error?: string
  value: AppointmentAttendee[]
  onChange: (attendees: AppointmentAttendee[]) => void
  onRemove: (attendee: AppointmentAttendee) => void
  // biome-ignore lint/suspicious/noExplicitAny: this component sets its `value` and `onChange`
  picker: ReactElement<any>
}

function AttendeesField({ label, invitation, layout, error, value, onChange, onRemove, picker }: AttendeesFieldProps) {
  const t = useT()
  /** After the first opening, a field replaces the button: only a field can keep and mark a name that is not found. */
  const [hasOpened, setOpened] = useState(false)
  return (
    <PickerPopover picker={cloneElement(picker, { multiple: true, value, onChange })} onOpen={() => setOpened(true)}>
      {({ ref, onClick }) => (
        // This element must not change: the picker stays attached to it when the first choice turns the button into a
        // field.
        <div ref={ref} className={layoutClass(layout)}>
          {value.length > 0 || error || hasOpened ? (
            <MaskPickerTargetButton
              name="appointmentAttendeeList"
              label={t(label)}
              error={error}
              multiline
              // Takes the focus from the button that it replaces: the picker returns the focus to the element that had
              // it.
              autoFocus={hasOpened}
              value={value.length > 0 && <Chips attendees={value} onRemove={onRemove} />}
              onClick={onClick}
            />
          ) : (
            <MaskBaseActionButton
              className={css.action}
              icon={<Plus size={20} aria-hidden />}
              title={t(invitation)}
              // The fullscreen picker shows this name above its search.
              aria-label={t(invitation)}
              aria-haspopup="dialog"
              onClick={onClick}
              onKeyDown={(event) => openByTyping(event, onClick)}
            />
          )}
        </div>
      )}
    </PickerPopover>
  )
}

function Chips({
  attendees,
  onRemove,
}: {
  attendees: AppointmentAttendee[]
  onRemove: AttendeesFieldProps['onRemove']
}) {
  const labelOf = useAttendeeLabel()
  return (
    <ChipList>
      {attendees.map((attendee) => (
        <MaskChip
          key={attendeeKey(attendee)}
          className={css.attendee}
          label={labelOf(attendee)}
          handleDelete={() => onRemove(attendee)}
        />
      ))}
    </ChipList>
  )
}
