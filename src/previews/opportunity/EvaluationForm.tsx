import { use, useEffect, useEffectEvent, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import {
  buildRatingUpdate,
  matchRatingStatus,
  probabilityForStatus,
  type Rating,
  type RatingStatus,
  ratedValue,
  roundProbability,
  statusForProbability,
} from '../../data/opportunityRating.ts'
import { currencyLabel } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { NIL_UUID } from '../../lib/text.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { PlaceholderContext } from '../../masks/fields/binding.tsx'
import { useMask } from '../../masks/mask.tsx'
import { RatingStatusFooter } from '../../masks/ratingStatus/RatingStatusFooter.tsx'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { ClosePickerContext, PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RatingStatusPicker, ratingStatusText } from '../../pickers/RatingStatusPicker.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { AmountInput } from '../../ui/fields/AmountInput.tsx'
import { storeText } from '../../ui/fields/fieldEntry.ts'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { createOpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { useKeptInput } from '../../ui/stack/leaving.ts'
import css from './EvaluationForm.module.css'

interface Evaluation extends Rating {
  ratingStatus?: RatingStatus | null
}

interface Changes extends Partial<Evaluation> {
  comment?: string
}

/** Changes the rating of an opportunity. Its fields depend on one another, and only apply after "OK". */
export function EvaluationForm({ onChange }: { onChange?: (probability?: number | null) => void }) {
  const t = useT()
  const close = use(ClosePickerContext)
  const placeholder = use(PlaceholderContext)
  const [openEntries] = useState(createOpenEntries)
  const { getValues, setValue } = useFormContext()
  const { value, currency } = getValues()
  const [stored] = useState<Evaluation>(() => {
    const { probabilityPercent, ratingStatus, ratingStatusId, status } = getValues()
    return { probabilityPercent, ratingStatus, ratingStatusId, status }
  })
  const { id, objectType } = useMask()
  // Keeps the changes if the user closes the form by a click outside.
  const { input: changes, get, keep } = useKeptInput<Changes>(`rating of ${objectType} ${id}`)
  const onUnmount = useEffectEvent(() => {
    if (get()) notify({ text: t('MASK.NOT_SAVED_YET', { name: t('COMMON.EVALUATION') }), variant: 'info' })
  })
  useEffect(() => () => onUnmount(), [])
  const { comment = '', ...evaluation } = { ...stored, ...changes }
  const { probabilityPercent, ratingStatus, status } = evaluation
  const change = (next: Changes) => {
    const all = { ...get(), ...next }
    const { status, probabilityPercent } = { ...stored, ...all }
    const isRated = 'probabilityPercent' in next || 'status' in next
    // A new rating changes the status, too, unless the selected opportunities have different ones.
    const follows = isRated && status && typeof probabilityPercent === 'number'
    keep({ ...all, ...(follows && statusForProbability(status, probabilityPercent)) })
  }
  const chosen = matchRatingStatus({ value: probabilityPercent }, { value: ratingStatus })
  /** Rounds a typed probability to tens. Stored values and those of named ratings stay unchanged. */
  const settled =
    probabilityPercent && probabilityPercent !== stored.probabilityPercent && !chosen
      ? roundProbability(probabilityPercent)
      : probabilityPercent

  // Called after the answer to a typed rating, which changes the evaluation.
  const apply = useLatest(() => {
    const { probabilityPercent: _, status, ...rating } = evaluation
    // The status is set first, because it changes the rating to its usual one.
    setValue('status', status)
    for (const [name, value] of Object.entries(rating)) setValue(name, value)
    if (comment.trim()) setValue('ratings', [...(getValues('ratings') ?? []), { comment }])
    keep(undefined)
    // `onChange` is called last, because it saves all of these values.
    onChange?.(settled)
  })
  return (
    <OpenEntriesContext value={openEntries}>
      <form
        noValidate
        id="sales-opportunities-evaluation-picker-form"
        className={css.form}
        data-keeps-text=""
        onKeyDown={(event) => {
          if (!isCtrlEnter(event)) return
          event.preventDefault()
          event.currentTarget.requestSubmit()
        }}
        onSubmit={(event) => {
          event.preventDefault()
          // React events bubble through portals, so a form around the list's dialog would be submitted, too.
          event.stopPropagation()
          if (document.activeElement) storeText(document.activeElement)
          void openEntries.settle().then((isComplete) => isComplete && apply.current())
        }}
      >
        <h3 className={css.title}>{t('COMMON.NEW_EVALUATION')}</h3>
        <PickerPopover
          footer={<RatingStatusFooter />}
          picker={
            <RatingStatusPicker
              value={chosen}
              clearable
              onChange={(ratingStatus: RatingStatus | null) =>
                change({
                  ratingStatus,
                  ...(ratingStatus
                    ? buildRatingUpdate(ratingStatus.id, ratingStatus.ratingValue, status)
                    : { ratingStatusId: NIL_UUID }),
                })
              }
            />
          }
        >
          {({ ref, onClick }) => (
            <PickerTargetButton
              ref={ref}
              className={css.wide}
              label={t('COMMON.RATED_STATUS')}
              value={chosen ? ratingStatusText(chosen) : undefined}
              placeholder={placeholder?.(ratingStatus)}
              onClick={onClick}
            />
          )}
        </PickerPopover>
        <NumberInput
          autoFocus
          className={css.narrow}
          label={t('COMMON.EVALUATION')}
          unit="%"
          maximumFractionDigits={0}
          step={10}
          min={0}
          max={100}
          value={probabilityPercent}
          onChange={(typed) => change({ probabilityPercent: typed, ratingStatus: null, ratingStatusId: NIL_UUID })}
          onBlur={() => settled !== probabilityPercent && change({ probabilityPercent: settled })}
        />
        <PickerPopover
          picker={
            <EnumPicker
              of="salesOpportunityStatus"
              clearable={false}
              value={status ? { id: status } : null}
              onChange={({ id }: { id: NonNullable<Rating['status']> }) =>
                change({ status: id, ...probabilityForStatus(id) })
              }
            />
          }
        >
          {({ ref, onClick }) => (
            <PickerTargetButton
              ref={ref}
              className={css.wide}
              label={t('COMMON.STATUS')}
              value={enumerationText('salesOpportunityStatus', status)}
              placeholder={placeholder?.(status)}
              onClick={onClick}
            />
          )}
        </PickerPopover>
        <AmountInput
          disabled
          className={css.narrow}
          label={t('COMMON.RATED')}
          unit={currencyLabel(currency) || '€'}
          value={value === undefined ? undefined : ratedValue(value, probabilityPercent)}
        />
        <LabeledInput
          multilineWithDynamicHeight
          minRows={3}
          className={css.whole}
          label={t('COMMON.COMMENT')}
          value={comment}
          onChange={({ target }) => change({ comment: target.value })}
        />
        <div className={css.buttons}>
          <BaseActionButton
            title={t('COMMON.ABORT')}
            onClick={() => {
              keep(undefined)
              close()
            }}
          />
          <BaseActionButton type="submit" title={t('COMMON.OK')} />
        </div>
      </form>
    </OpenEntriesContext>
  )
}
