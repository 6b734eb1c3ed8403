/*
 * Prepares everything that the vacation form needs around it: start values, the form state of
 * react-hook-form, the mask context and the lock. New requests and stored absences take the same
 * path, and a stored one merely fills the start values and forces the lock. The fields below read
 * and write the form through its context, not through props.
 */
import { DateTime } from 'luxon'
import { FormProvider, useForm } from 'react-hook-form'
import { type SessionUser, useUser } from '../../core/user.tsx'
import type { Absence } from '../../data/absences.ts'
import { MaskLockProvider } from '../../masks/frame/MaskLockProvider.tsx'
import { type MaskContextFields, MaskContextProvider } from '../../masks/mask.tsx'
import { type FieldEffects, useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'
import type { VacationRequest } from './useRequestVacation.ts'
import { VacationRequestForm } from './VacationRequestForm.tsx'

interface Props {
  /** The first day; tomorrow by default. */
  date?: string
  /** A stored absence, which is only shown. */
  absence?: Absence
}

/**
 * A constant outside the component, so that the context value stays the same object and does not
 * rerender its consumers.
 */
const mask: MaskContextFields = {
  entity: 'vacation',
  mode: 'create',
  isCreateMode: true,
  isEditMode: false,
  wip: false,
  params: {},
}

/** Requests vacation, or shows a stored absence. */
export function VacationRequestDialog({ date, absence }: Props) {
  const user = useUser()
  // react-hook-form takes default values only once. A later change of `date` or `absence` does not
  // reset an open form.
  const form = useForm<FormValues>({ defaultValues: user ? startValues(user, date, absence) : {} })
  useFieldChangeEffects(effects, form)
  return (
    <MaskContextProvider value={mask}>
      <MaskLockProvider forceLock={!!absence}>
        <FormProvider {...form}>
          <VacationRequestForm absence={absence} />
        </FormProvider>
      </MaskLockProvider>
    </MaskContextProvider>
  )
}

/** The dialog without props, for its own address and for other pages. */
export const VacationRequestMask = () => <VacationRequestDialog />

function startValues(user: SessionUser, date?: string, absence?: Absence): VacationRequest {
  const day = absence?.day ?? date ?? DateTime.now().plus({ days: 1 }).toISODate()
  // The reverse of `planDays`: an afternoon absence starts at noon, a morning absence ends at
  // noon. With equal start and end, planning these values gives the same slot again.
  return {
    start: day,
    end: day,
    startsAtNoon: absence?.slot === 'second-half',
    endsAtNoon: absence?.slot === 'first-half',
    vacationKind: absence?.vacationKind ?? absence?.simpleVacationKind ?? null,
    user: absence?.user ?? { id: user.benutzerCode, displayName: user.displayName },
    approver: absence?.approver ?? null,
  }
}

/**
 * The dates are ISO strings, so `>` compares them by time. If the period is 5 to 6 March and the
 * start becomes 12 March, the end becomes 12 March, too.
 */
const effects: FieldEffects = {
  // A start after the end moves the end.
  start: (start: string, _, { values }) => (start > values.end ? { end: start } : undefined),
}
