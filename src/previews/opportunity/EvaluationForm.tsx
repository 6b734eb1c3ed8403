import { use, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import {
  buildRatingUpdate,
  matchRatingStatus,
  probabilityForStatus,
  type Rating,
  type RatingStatus,
  roundProbability,
  statusForProbability,
} from '../../data/opportunityRating.ts'
import { currencyLabel, formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { NIL_UUID } from '../../lib/text.ts'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { ClosePickerContext, PickerPopover } from '../../pickers/PickerPopover.tsx'
import { RatingStatusPicker, ratingStatusText } from '../../pickers/RatingStatusPicker.tsx'
import { BaseActionButton } from '../../ui/BaseActionButton.tsx'
import { LabeledInput } from '../../ui/LabeledInput.tsx'
import { NumberInput } from '../../ui/NumberInput.tsx'
import { PickerTargetButton } from '../../ui/PickerTargetButton.tsx'
import css from './EvaluationForm.module.css'

interface Evaluation extends Rating {
  ratingStatus?: RatingStatus | null
  comment: string
}

/** Rates an opportunity anew. Its fields follow one another; nothing of it counts before "OK". */
export function EvaluationForm({ onChange }: { onChange?: (probability: number | null) => void }) {
  const t = useT()
  const close = use(ClosePickerContext)
  const { getValues, setValue } = useFormContext()
  const { value = 0, currency } = getValues()
  const [evaluation, setEvaluation] = useState<Evaluation>(() => {
    const { probabilityPercent, ratingStatus, ratingStatusId, status } = getValues()
    return { probabilityPercent, ratingStatus, ratingStatusId, status, comment: '' }
  })
  const { probabilityPercent, ratingStatus, status, comment } = evaluation
  const change = (next: Partial<Evaluation>) =>
    setEvaluation((before) => {
      const now = { ...before, ...next }
      // A record without a probability is not lost: nobody has rated it.
      const isRated = typeof now.probabilityPercent === 'number'
      return { ...now, ...(isRated && statusForProbability(now.status, now.probabilityPercent!)) }
    })
  const chosen = matchRatingStatus({ value: probabilityPercent }, { value: ratingStatus })
  const rated = (roundProbability(probabilityPercent ?? 0) * value) / 100

  const apply = () => {
    const { comment, probabilityPercent = null, ...others } = evaluation
    for (const [name, value] of Object.entries(others)) setValue(name, value)
    if (comment.trim()) setValue('ratings', [{ comment }])
    // Last, because it saves.
    onChange?.(probabilityPercent)
  }
  return (
    <div className={css.form}>
      <h3 className={css.title}>{t('COMMON.NEW_EVALUATION')}</h3>
      <PickerPopover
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
            onClick={onClick}
          />
        )}
      </PickerPopover>
      <NumberInput
        className={css.narrow}
        label={t('COMMON.EVALUATION')}
        unit="%"
        maximumFractionDigits={0}
        value={probabilityPercent}
        onChange={(typed) => change({ probabilityPercent: typed, ratingStatusId: NIL_UUID })}
        onBlur={() => probabilityPercent && change({ probabilityPercent: roundProbability(probabilityPercent) })}
      />
      <PickerPopover
        picker={
          <EnumPicker
            of="salesOpportunityStatus"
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
            onClick={onClick}
          />
        )}
      </PickerPopover>
      <LabeledInput
        disabled
        className={css.narrow}
        label={t('COMMON.RATED')}
        value={`${formatNumber(rated)} ${currencyLabel(currency) || '€'}`}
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
        <BaseActionButton title={t('COMMON.ABORT')} onClick={close} />
        <BaseActionButton title={t('COMMON.OK')} onClick={apply} />
      </div>
    </div>
  )
}
