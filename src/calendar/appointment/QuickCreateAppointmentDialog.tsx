import { Pencil } from 'lucide-react'
import { useId, useState } from 'react'
import { FormProvider } from 'react-hook-form'
import { useIsMsTeamsAvailable } from '../../core/msTeams.ts'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { MaskForm } from '../../masks/frame/MaskForm.tsx'
import { MaskGrid } from '../../masks/frame/MaskGrid.tsx'
import { SUBMIT_KEYS } from '../../masks/frame/MaskSaveButton.tsx'
import { MaskContextProvider, useMask, useMaskConfig } from '../../masks/mask.tsx'
import { useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import { readRecord } from '../../masks/record/form.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import { type FormValues, isChanged, type ValuesOf } from '../../masks/record/values.ts'
import { GuardedClose, GuardedForm } from '../../masks/saving/GuardedClose.tsx'
import type { Steps } from '../../masks/saving/recordEditor.ts'
import { useIsPerhapsStored, useIsSaving, useRecordEditor } from '../../masks/saving/useRecordEditor.ts'
import { formChange, useUpsert } from '../../masks/saving/useUpsert.ts'
import { useMaskForm } from '../../masks/useMaskForm.ts'
import { RecordPicker } from '../../pickers/RecordPicker.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { createOpenEntries } from '../../ui/fields/openEntry.ts'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { AttendeeResourceEditor } from './AttendeeResourceEditor.tsx'
import css from './appointment.module.css'
import { CheckField, Field, PickerField } from './appointmentFields.ts'
import { CreateMeetingField } from './OnlineMeeting.tsx'
import { quickCreateAppointmentDefaults, quickCreateForm } from './quickCreate.ts'
import { StartAndEnd } from './StartAndEnd.tsx'

interface FormProps {
  /** The attendees and the period. */
  template: ValuesOf<'appointment'>
  onClose: () => void
  /** Continues in the full form with the entered values. `isTyped`: the user has changed some of them. */
  onOpenMask: (values: ValuesOf<'appointment'>, isTyped: boolean) => void
}

/** A small form for an appointment that the user has drawn into the calendar. */
export function QuickCreateAppointmentDialog({ open, ...form }: FormProps & { open: boolean }) {
  const id = useId()
  const mask = useMaskConfig({ entity: 'appointment' })
  return (
    <GuardedClose onClose={form.onClose}>
      {(close) => (
        <BareDialog
          open={open}
          onClose={close}
          className={css.overCalendar}
          // The form of the next appointment can already have the focus.
          disableRestoreFocus
          aria-labelledby={id}
          slotProps={{ paper: { className: css.dialog } }}
        >
          <MaskContextProvider value={mask}>
            <QuickCreateAppointmentForm titleId={id} {...form} />
          </MaskContextProvider>
        </BareDialog>
      )}
    </GuardedClose>
  )
}

function QuickCreateAppointmentForm({ template, onClose, onOpenMask, titleId }: FormProps & { titleId: string }) {
  const t = useT()
  const userId = useUser()?.benutzerCode
  const isMeetingPossible = useIsMsTeamsAvailable()
  const mask = useMask()
  const [definition] = useState(() => quickCreateForm(isMeetingPossible))
  const [defaults] = useState(() => ({ ...quickCreateAppointmentDefaults(template, isMeetingPossible), userId }))
  const { form } = useMaskForm(definition, defaults)
  const [effects] = useState(() => effectsOf(definition))
  useFieldChangeEffects(effects, form)
  const upsert = useUpsert(mask, definition)
  const [openEntries] = useState(createOpenEntries)
  const [saved, setSaved] = useState<FormValues>()
  const steps: Steps = {
    arrive: openEntries.settle,
    send: (change) => upsert(formChange(mask, change)),
    // Stays open for what the user has typed during the save. The next save needs the ids of the attendees.
    onSaved: (record, _options, outcome) => (outcome === 'open' ? setSaved(readRecord(definition, record)) : onClose()),
  }
  const editor = useRecordEditor(form, saved, steps, { effects })
  const openMask = async () => {
    // The full form only receives values, not a text such as "31.02.".
    if (!(await openEntries.settle())) return
    const values = form.getValues()
    onOpenMask(values, isChanged(values, defaults))
  }
  const isSaving = useIsSaving(editor)
  const isPerhapsStored = useIsPerhapsStored(editor)
  return (
    <FormProvider {...form}>
      <MaskForm
        openEntries={openEntries}
        className={css.quickForm}
        data-saving={isSaving || undefined}
        onSubmit={() => editor.save()}
      >
        <GuardedForm />
        <header className={css.dialogHead}>
          <h2 id={titleId}>{t('APPOINTMENT.CREATE')}</h2>
          <BaseActionButton
            icon={<Pencil size={20} aria-hidden />}
            title={t('CALENDAR.EDIT_DETAILS')}
            // During a save and after a lost answer, the full form would create a second appointment.
            disabled={isSaving || isPerhapsStored}
            onClick={() => void openMask()}
          />
        </header>
        <MaskGrid columns={4} className={css.dialogFields}>
          <div className={css.subject}>
            <Field name="title" label="COMMON.SUBJECT" autoFocus />
          </div>
          <PickerField name="appointmentState" label="COMMON.STATUS" picker={<RecordPicker of="appointmentState" />} />
          <AttendeeResourceEditor />
        </MaskGrid>
        <MaskGrid columns={2} className={css.dialogFields}>
          <StartAndEnd />
          <CheckField name="isWholeDay" label="COMMON.WHOLEDAYEVENT" />
          <CreateMeetingField />
        </MaskGrid>
        <footer className={css.dialogFoot}>
          <BaseActionButton title={t('ALERTS.BTN_ABORT')} disabled={isSaving} onClick={onClose} />
          <button type="submit" aria-keyshortcuts={SUBMIT_KEYS} className={button.primary} disabled={isSaving}>
            {t(isSaving ? 'ALERTS.BTN_SAVING' : 'ALERTS.BTN_SAVE')}
          </button>
        </footer>
      </MaskForm>
    </FormProvider>
  )
}
