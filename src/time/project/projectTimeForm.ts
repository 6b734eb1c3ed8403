import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { permissionRules } from '../../data/permissions.ts'
import type { AnyRecord } from '../../data/request.ts'
import { dayOf, onDayOf, readMoment, writeMoment } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { useStable } from '../../lib/equal.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { defineForm } from '../../masks/record/form.ts'
import { isProjectClosed } from '../../pickers/RecordPicker.tsx'
import { assignmentEffects } from './assignmentEffects.ts'
import { bookedDay, bookedHours, endOnDayOf, netMinutes } from './bookedTime.ts'
import { lastKind } from './lastKind.ts'
import { ProjectTimeActions, ProjectTimeMenu } from './ProjectTimeActions.tsx'
import { ProjectTimeTab } from './ProjectTimeTab.tsx'
import { type ProjectTimeValues, projectTimeFields } from './projectTimeFields.ts'
import { assignmentNames, assignments, useProjectTimeFields } from './settings/fieldSettings.ts'
import { useBookForSeveral, useMayBookForOthers } from './useBookForSeveral.ts'
import { useConfirmBooked } from './useConfirmBooked.ts'
import { useSuggestedPeriod } from './useSuggestedPeriod.ts'

export const projectTimeForm = defineForm({
  entity: 'timeTracking',
  startsIn: 'amount',
  fields: projectTimeFields,
  title: () => t('TIME_TRACKER.PROJECT_TIME'),
  subTitle: () => '',
  isSmall: true,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ProjectTimeTab }],
  Actions: ProjectTimeActions,
  Menu: ProjectTimeMenu,
  read: (entry) => ({ ...entry, date: dayOf(entry.date) ?? '' }),
  useDefaults: useProjectTimeDefaults,
  // Presets can come from another record, whose id must not be used.
  presets: ({ id: _, ...given }) => given,
  complete: (values, given) => {
    const start = readMoment(given.startDateTime ?? given.date ?? values.startDateTime)
    return {
      ...values,
      date: start.toISODate(),
      startDateTime: writeMoment(start),
      endDateTime: given.endDateTime ?? values.endDateTime ?? writeMoment(start.plus({ minutes: 1 })),
      ticketNumber: values.ticket?.number ?? 0,
    }
  },
  useRights: (_mask, entry) => {
    const user = useUser()
    const mayBookForOthers = useMayBookForOthers()
    const mayBook = !!user && permissionRules.canUseCostTracking(user)
    const isOwn = (entry?.userId || entry?.user?.id) === user?.benutzerCode
    return {
      create: mayBook,
      read: true,
      update: !!user && permissionRules.canEditTimeTracking(user, entry),
      // Users can also delete entries that a colleague has booked for them.
      delete: mayBookForOthers || (mayBook && isOwn),
    }
  },

  idLinks: {
    user: { to: 'userId', empty: 0 },
    customer: { to: 'businessPartnerId', empty: 0 },
    contract: { to: 'bZObjMemberId', empty: 0 },
    position: { to: 'positionId', empty: 0 },
    activityArticle: { to: 'activityArticleId', empty: 0 },
  },
  effects: {
    // Both are on the same day. A later start moves the end along. An end before the start is refused with a message.
    startDateTime: (_start, _previous, { values }) => {
      const start = readMoment(values.startDateTime).startOf('minute')
      const end = endOnDayOf(start, readMoment(values.endDateTime))
      return end.isValid ? { endDateTime: writeMoment(DateTime.max(start, end)) } : undefined
    },
    // If the user switches back, the first values return unless they have changed one of them.
    timeTrackingKind: (kind, previous, { values }) => {
      const { date, amount, startDateTime, endDateTime, pause } = values
      const next = kind === previous ? {} : kind === 'VON_BIS' ? timesOfAmount(values) : amountOfTimes(values)
      return { date, amount, startDateTime, endDateTime, pause, ...next }
    },
    position: (position) => ({ activityArticle: position?.article?.isActivity ? position.article : null }),
  },

  input: (input, { values, mask }) => {
    const isChanged = (...names: (keyof ProjectTimeValues)[]) =>
      mask.isCreateMode || names.some((name) => name in input)
    return {
      ...input,
      // The day is only sent with a new time or day. Otherwise a colleague in another time zone, where the start is on
      // another day, would change it.
      ...(isChanged('timeTrackingKind', 'date', 'startDateTime') && { date: bookedDay(values) }),
      ...(isChanged('timeTrackingKind', 'startDateTime', 'endDateTime', 'pause', 'amount') && {
        amount: bookedHours(values),
      }),
      // Stopwatch entries keep their measured times.
      ...(values.timeTrackingKind === 'ANZAHL' && { startDateTime: null, endDateTime: null }),
    }
  },
  fieldOfError: ({ property }) => (property === 'positionId' ? 'position' : undefined),
  useConfirmCreate: useConfirmBooked,
  useSave: useBookForSeveral,
})

/** The day and amount of an entry that had start and end times. */
function amountOfTimes(values: ProjectTimeValues): ProjectTimeValues {
  const minutes = netMinutes(values)
  // One minute is the proposal of a new entry, not a worked time.
  return { date: readMoment(values.startDateTime).toISODate(), ...(minutes > 1 && { amount: minutes / 60 }) }
}

/** The times of an entry that had an amount. It starts earlier if it would end after its day. */
function timesOfAmount(values: ProjectTimeValues): ProjectTimeValues {
  const day = DateTime.fromISO(bookedDay({ ...values, timeTrackingKind: 'ANZAHL' }) ?? '')
  const start = onDayOf(day, readMoment(values.startDateTime))
  if (!start.isValid) return {}
  if (!(values.amount > 0)) return { startDateTime: writeMoment(start) }
  const minutes = Math.round(values.amount * 60) + Number(values.pause ?? 0)
  const end = DateTime.min(start.plus({ minutes }), day.endOf('day').startOf('minute'))
  return {
    startDateTime: writeMoment(DateTime.max(end.minus({ minutes }), day.startOf('day'))),
    endDateTime: writeMoment(end),
  }
}

function useProjectTimeDefaults({ params, isEditMode }: MaskConfig): ProjectTimeValues {
  const user = useUser()
  const me = { id: user?.benutzerCode ?? 0, displayName: user?.displayName ?? '' }
  const period = useSuggestedPeriod(params, { skip: isEditMode })
  return {
    timeTrackingKind: lastKind(),
    pause: 0,
    amount: 0,
    comment: '',
    user: me,
    users: [me],
    // Without this value, the first choice would set it to null, and a changed position clears the activity.
    position: null,
    ...period,
  }
}

/** The form with the company's fields and billing rules. */
export function useProjectTimeForm() {
  const { shown, mandatory } = useProjectTimeFields()
  const isBillable = useBillableRule()
  return useMemo(() => {
    const check = (values: ProjectTimeValues, opened: ProjectTimeValues) => ({
      ...missingFields(values, mandatory),
      ...wrongFields(values, opened),
    })
    const input: typeof projectTimeForm.input = (input, change) => ({
      ...projectTimeForm.input!(input, change),
      ...(change.mask.isCreateMode && { isBillable: isBillable(change.values) }),
    })
    return { ...projectTimeForm, effects: { ...projectTimeForm.effects, ...assignmentEffects(shown) }, check, input }
  }, [shown, mandatory, isBillable])
}

const missingFields = (values: ProjectTimeValues, mandatory: ReturnType<typeof useProjectTimeFields>['mandatory']) =>
  Object.fromEntries(
    assignmentNames.flatMap((name) => (mandatory[name] && !values[name] ? [[name, t(assignments[name].missing)]] : [])),
  )

/** Errors that do not depend on the company's settings. Stored entries can be corrected after their project has closed. */
export function wrongFields(values: ProjectTimeValues, opened: ProjectTimeValues = {}) {
  const { timeTrackingKind, startDateTime, endDateTime, project, projectProcess, users } = values
  const wrong: Record<string, string> = {}
  if (users?.length === 0) wrong.users = t('ERROR.FIELD_REQUIRED')
  const stored = opened.id ? opened : {}
  if (project && project.id !== stored.project?.id) {
    if (isProjectClosed(project)) wrong.project = t('VALIDATION.PROJECT_CLOSED')
    if (project.lockInhouseServices) wrong.project = t('VALIDATION.PROJECT_INHOUSE_SERVICE_LOCKED')
  }
  const isMore = projectProcess?.id !== stored.projectProcess?.id || bookedHours(values) > bookedHours(stored)
  if (projectProcess && isMore && isUsedUp(projectProcess, values))
    wrong.projectProcess = t('VALIDATION.PROJECT_PROCESS_NO_BUDGET')
  if (timeTrackingKind !== 'VON_BIS') {
    const hours = bookedHours(values)
    if (!(hours > 0)) wrong.amount = t('VALIDATION.TIME_MISSING')
    if (hours > 24) wrong.amount = t('VALIDATION.TIME_OVER_A_DAY')
  } else if (!startDateTime || !endDateTime) {
    for (const name of ['startDateTime', 'endDateTime']) wrong[name] = t('VALIDATION.BOTH_TIMES_NEEDED')
  } else if (readMoment(endDateTime) < readMoment(startDateTime).startOf('minute'))
    wrong.endDateTime = t('VALIDATION.NIGHT_NEEDS_TWO')
  else if (!(netMinutes(values) > 0) && values.pause) wrong.pause = t('VALIDATION.BREAK_TOO_LONG')
  else if (!(netMinutes(values) > 0)) wrong.endDateTime = t('VALIDATION.END_BEFORE_START')
  return wrong
}

/**
 * Whether the process has no budget left. Planned amounts are in days of eight hours. If the record lacks the figures,
 * the server decides.
 */
function isUsedUp({ overBookingPossible, planningAmount, timeTrackings }: AnyRecord, values: ProjectTimeValues) {
  if (overBookingPossible || planningAmount == null || !timeTrackings) return false
  const others = (timeTrackings as AnyRecord[]).filter(({ id }) => id !== values.id)
  const booked = others.reduce((sum, { amount }) => sum + Number(amount ?? 0), 0)
  return booked + bookedHours(values) >= 8 * planningAmount
}

/** Returns a function that tells whether a new entry is billable. */
function useBillableRule() {
  const rules = useStable({
    always: useSetting(SettingsCatalogue.projectTimeTrackingMarkItemsAsDeductableAutomatically()).value,
    byActivity: useSetting(SettingsCatalogue.projectTimeTrackingDeductableByActivity()).value,
    withoutActivity: useSetting(SettingsCatalogue.projectTimeTrackingDeductableWithoutActivity()).value,
  })
  return useMemo(
    () =>
      ({ activityArticle }: ProjectTimeValues) =>
        !!rules.always ||
        (activityArticle ? !!rules.byActivity && !activityArticle.notdeductable : !!rules.withoutActivity),
    [rules],
  )
}
