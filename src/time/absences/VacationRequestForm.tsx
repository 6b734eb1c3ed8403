/*
 * Turns the form values into planned days, a vacation balance and finally a request to the server.
 * The form values are the shared state: date fields, calendar and half-day controls write them,
 * and each render derives the request, the shown month, the plan and the balance from them, in
 * this order. The first objection found on the way disables the save button and explains why. A
 * stored absence is shown by the same code, but without a save button, without choosing days and
 * without counting its days again.
 */
import { Send } from 'lucide-react'
import { DateTime } from 'luxon'
import { useEffect, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { closeNotice, notify } from '../../core/notify.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { type Absence, vacationDaySlots } from '../../data/absences.ts'
import { serverUserRight } from '../../data/rights.ts'
import { useVacationEntitlement } from '../../data/vacationEntitlement.ts'
import { parseDateString } from '../../i18n/dates.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { hasTouchScreen } from '../../lib/dom.ts'
import { groupedBy } from '../../lib/groupedBy.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { CheckField, MaskLabeledCheckbox } from '../../masks/fields/CheckField.tsx'
import { useEndDateSections } from '../../masks/fields/DateField.tsx'
import { PickerField } from '../../masks/fields/PickerField.tsx'
import { EmployeePickerField } from '../../masks/fields/pickerFields.tsx'
import { MaskForm, MaskPanel } from '../../masks/frame/MaskForm.tsx'
import { layoutClass, MaskGrid } from '../../masks/frame/MaskGrid.tsx'
import { MaskButtonBar } from '../../masks/frame/MaskHeader.tsx'
import { MaskPageHeader } from '../../masks/frame/MaskPageHeader.tsx'
import { MaskSaveButton } from '../../masks/frame/MaskSaveButton.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { GuardedForm } from '../../masks/saving/GuardedClose.tsx'
import { useIsSaving, useRecordEditor } from '../../masks/saving/useRecordEditor.ts'
import { RecordPicker, usersOfKind } from '../../pickers/RecordPicker.tsx'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import { createOpenEntries } from '../../ui/fields/openEntry.ts'
import { SectionInput } from '../../ui/fields/SectionInput.tsx'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { AbsenceFigures } from './AbsenceFigures.tsx'
import { daysOfMonthPage, type PlannedDay } from './dayPlan.ts'
import { useRequestVacation, type VacationRequest } from './useRequestVacation.ts'
import { useVacationDayPlan } from './useVacationDayPlan.ts'
import { VacationCalendar } from './VacationCalendar.tsx'
import css from './VacationRequestForm.module.css'

export function VacationRequestForm({ absence }: { absence?: Absence }) {
  const t = useT()
  const form = useFormContext()
  // Watches all values, so that every change renders again and the plan, the balance and the
  // objection match the current input.
  const values = useWatch({ control: form.control }) as VacationRequest
  // After sign-in the user's approver is loaded later than the form.
  const usualApprover = useUser()?.vacationApprover
  // The usual approver is only filled in here and not written to the form. The field stays null
  // until the user makes a choice, so an approver that arrives late still counts. Code below must
  // therefore read `request.approver`, not `values.approver`.
  const request = { ...values, approver: values.approver ?? usualApprover ?? null }
  const [month, setMonth] = useShownMonth(request.start)
  const page = daysOfMonthPage(month)
  // Two ranges are needed: the period gives the days to request, the visible page gives the marks
  // in the calendar. The page consists of whole weeks around a valid month and is never empty,
  // which justifies the `!`.
  const plan = useVacationDayPlan({
    period: request,
    shown: { first: page[0]!, last: page.at(-1)! },
    userId: request.user.id,
    isStored: !!absence,
  })
  const balance = useBalance(request, plan.days, !!absence)

  const { setObjectionListener, onClose } = useHistoryStack()
  const send = useRequestVacation()
  // The initializer runs once, so `MaskForm` and the editor share one instance for as long as the
  // form exists.
  const [openEntries] = useState(createOpenEntries)
  const editor = useRecordEditor(form, undefined, {
    arrive: openEntries.settle,
    // Sends the planned days with their slots, not just start and end. It passes `request` instead
    // of the form values, so that the usual approver is included if the user chose none.
    send: () => send(plan.days, request),
    onSaved: () => {
      // The page can show another year.
      notify({ text: `${t('VACATION.TITLE')}: ${t('VACATION.REQUESTED')}`, variant: 'success' })
      // Has to happen before `onClose`, so that the listener cannot object when the form closes
      // itself after saving.
      setObjectionListener(null)
      onClose()
    },
  })
  const isSaving = useIsSaving(editor)
  // The order decides which reason the user reads. Missing days come first, because without days
  // there is nothing to subtract and the balance is always sufficient.
  const objection: TextKey | false =
    (!plan.days.length && 'VACATION.NO_DAYS') ||
    (!request.approver && 'VACATION.NO_APPROVER') ||
    (!balance.isEnough && 'ERROR.SUFFICIENT_VACATION_DAYS')
  return (
    <MaskForm openEntries={openEntries} isNew onSubmit={() => plan.days.length && editor.save()}>
      <GuardedForm />
      <MaskPageHeader
        title={t('VACATION.VACATION_REQUEST_TITLE')}
        breadcrumbsChildren={
          !absence && (
            <MaskButtonBar>
              <MaskSaveButton
                label="INPUTS.REQUEST"
                Icon={Send}
                loading={isSaving}
                disabled={isSaving || !!objection || plan.pending || plan.failed}
                disableReason={objection ? t(objection) : undefined}
              />
            </MaskButtonBar>
          )
        }
      />
      {plan.failed && <FailedAlert onTryAgain={() => void plan.refetch()} />}
      {/* The form closes after the request, so later changes would be lost. */}
      <MaskPanel className={css.body} inert={isSaving}>
        <MaskGrid columns={2}>
          <DayField name="start" label="INPUTS.START" />
          <DayField name="end" start="start" label="INPUTS.END" />
        </MaskGrid>
        <VacationCalendar
          month={month}
          onMonth={setMonth}
          plan={plan}
          start={request.start}
          onChoose={
            absence
              ? undefined
              : (start, end) => {
                  // Both dates are set at each click, so that the end of an earlier choice does
                  // not remain. `setValue` marks a field as changed only with `shouldDirty`.
                  form.setValue('start', start, { shouldDirty: true })
                  form.setValue('end', end, { shouldDirty: true })
                }
          }
        />
        <HalfDays days={plan.days} />
        <div className={css.figures}>
          {balance.years.map(({ stats, ...days }) => (
            <AbsenceFigures key={stats.year} stats={stats} {...days} />
          ))}
        </div>
        <MaskGrid columns={2}>
          <PickerField
            name="vacationKind"
            label="COMMON.VACATION_KIND"
            picker={<RecordPicker of="vacationKind" />}
            text={(kind) =>
              kind?.name ?? t(absence?.isSickness ? 'COMMON.SICKNESS' : 'COMMON.VACATION_KIND_NULL_LABEL')
            }
          />
          <EmployeePickerField name="user" disabled empty={undefined} />
          {!absence?.isSickness && <ApproverField approver={request.approver} />}
        </MaskGrid>
      </MaskPanel>
    </MaskForm>
  )
}

/**
 * Created outside the components: a new component type at each render would remount the input, and
 * it would lose the focus while typing.
 */
const MaskDayInput = withMaskLock(SectionInput)

/** A date input without a calendar popover, because the form already shows a calendar. */
function DayField({ name, label, start }: { name: string; label: TextKey; start?: string }) {
  const t = useT()
  const { value, onChange, ref } = useMaskController({ name }).field
  return (
    <div className={layoutClass('half')}>
      <MaskDayInput
        ref={ref}
        format={useEndDateSections(start) ?? comingDateSections}
        label={t(label)}
        autoFocus={!start && !hasTouchScreen()}
        value={DateTime.fromISO(value).toFormat('dd.MM.yyyy')}
        onChange={({ target }) => {
          // Text from which no date can be read leaves the form value as it is. The input shows
          // dd.MM.yyyy, but the form keeps ISO dates, because the comparisons and the planning
          // depend on them.
          const day = parseDateString(target.value)
          if (day) onChange(day.toISODate())
        }}
      />
    </div>
  )
}

/** The month of the first day, until the user turns the page. A new first day resets it. */
function useShownMonth(start: string) {
  // Remembers the first day at which the page was turned, so no effect is needed for the reset. If
  // the start is 10 March and the user turns to May, May stays visible while the start is 10
  // March. Once another start is set, `from` no longer matches and the month of the new start is
  // shown.
  const [turned, setTurned] = useState<{ from: string; month: DateTime }>()
  const first = DateTime.fromISO(start)
  // An invalid start falls back to the current month, because the calendar page can only be built
  // from a valid date.
  const month = turned?.from === start ? turned.month : first.isValid ? first : DateTime.now()
  // The first of the month, whatever day was passed in. The calendar uses this date as its Tab
  // target when the chosen start is on another page.
  return [month.startOf('month'), (month: DateTime) => setTurned({ from: start, month })] as const
}

/** The remaining vacation in each year of the request, and whether it is sufficient. */
function useBalance({ user, vacationKind }: VacationRequest, days: readonly PlannedDay[], isStored: boolean) {
  // Each year has its own entitlement. With 1 January as a holiday, 30 December 2026 to 4 January
  // 2027 costs two days of 2026 and one of 2027.
  const byYear = groupedBy(days, ({ day }) => Number(day.slice(0, 4)))
  // Without planned days the current year is used, so that the figures do not disappear.
  const years = byYear.size ? [...byYear.keys()] : [DateTime.now().year]
  const { stats, pending } = useVacationEntitlement({ userId: user.id, years })
  // `selected` holds the planned days of any kind, `taken` only those that reduce ordinary
  // vacation, which has no kind or the id 0. Every year must suffice on its own: three days taken
  // from two remaining ones in 2026 are too many, even if 2027 has plenty. Stored absences have no
  // `taken` and so pass the check.
  const balance = stats.map((stats) => {
    // Adds the amounts of the slots instead of counting days, because a half day costs 0.5. The
    // fallback year has no planned days and gives 0.
    const days = (byYear.get(stats.year) ?? []).reduce((sum, { slot }) => sum + vacationDaySlots[slot].amount, 0)
    // Stored days are already subtracted, and special leave does not reduce ordinary vacation.
    return isStored ? { stats } : { stats, selected: days, taken: vacationKind?.id ? 0 : days }
  })
  // Unknown figures do not block the request: the approver sees them.
  const isEnough =
    pending ||
    balance.every(({ stats, taken }) => !taken || stats.isOpen || stats.isUnknown || stats.remaining >= taken)

  const t = useT()
  // The effect depends on this text and not on the balance, which is a new array at each render.
  // The notice therefore appears once when the days become too many, not again with each further
  // change. While the figures are loading, `isEnough` is true and there is no complaint.
  const complaint = isEnough ? undefined : t('ERROR.SUFFICIENT_VACATION_DAYS')
  useEffect(() => {
    if (!complaint) return
    const key = notify({ text: complaint, variant: 'error', autoHideDuration: 3000 })
    // Closes the notice as soon as the days suffice again or the form is closed, even before its
    // three seconds are over.
    return () => closeNotice(key)
  }, [complaint])
  return { years: balance, isEnough }
}

/** A single day can be reduced to its morning or afternoon, a longer period at its start and end. */
function HalfDays({ days }: { days: readonly PlannedDay[] }) {
  const t = useT()
  const { setValue } = useFormContext()
  // Planned days count here, not calendar days. Friday to Sunday with a free weekend has a single
  // planned day and gets the radio buttons, although start and end differ.
  const [only, second] = days
  if (!only) return null
  if (second)
    return (
      <div className={css.halves}>
        <CheckField name="startsAtNoon" label="VACATION.OPTIONS.START_HALF_DAY" />
        <CheckField name="endsAtNoon" label="VACATION.OPTIONS.END_HALF_DAY" />
      </div>
    )
  return (
    <div role="radiogroup" aria-label={t('COMMON.DAY')} className={css.halves}>
      {(['full-day', 'first-half', 'second-half'] as const).map((slot) => (
        <MaskLabeledCheckbox
          key={slot}
          control="radio"
          name="slot"
          fitContent
          label={t(slotTexts[slot])}
          checked={only.slot === slot}
          onChange={() => {
            // The form has no field for the slot, so the choice is stored in the two flags from
            // which `planDays` derives it. Both are written each time to clear the earlier choice:
            // if both stayed true on a single day, the start would win and the morning could not
            // be chosen.
            setValue('startsAtNoon', slot === 'second-half', { shouldDirty: true })
            setValue('endsAtNoon', slot === 'first-half', { shouldDirty: true })
          }}
        />
      ))}
    </div>
  )
}

/**
 * `as const` keeps the literal strings, which `t` needs to accept them as text keys.
 */
const slotTexts = {
  'full-day': 'VACATION.OPTIONS.FULL_DAY',
  'first-half': 'VACATION.OPTIONS.FIRST_HALF',
  'second-half': 'VACATION.OPTIONS.SECOND_HALF',
} as const

/** Only editable if the company lets users choose their approver. */
function ApproverField({ approver }: Pick<VacationRequest, 'approver'>) {
  const mayChange = useSetting(SettingsCatalogue.canChangeApprovalPerson()).value
  // The text comes from the `approver` passed in and not from the field, whose value is null as
  // long as the usual approver applies.
  return (
    <PickerField
      name="approver"
      label="VACATION.INPUTS.APPROVER"
      disabled={mayChange ? undefined : true}
      picker={
        <RecordPicker
          of="user"
          prefilter={usersOfKind('BENUTZER')}
          vars={{ filterUserRights: [{ userRight: serverUserRight('UrlaubsgenehmigungErteilen'), state: true }] }}
        />
      }
      text={() =>
        approver && (
          <span className={css.person}>
            <UserAvatar userId={approver.id} size="m" />
            <span>{approver.displayName}</span>
          </span>
        )
      }
    />
  )
}
