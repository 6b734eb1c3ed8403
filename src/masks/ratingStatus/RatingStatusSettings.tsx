import { useState } from 'react'
import { roundProbability } from '../../data/opportunityRating.ts'
import { useDataMutation } from '../../data/save.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import type { RecordOf } from '../../model/fields.ts'
import { ActionIconButton, RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { useUnsavedWords } from '../../ui/stack/leaving.ts'
import { useMaskDeleteHandler } from '../frame/useMaskDeleteHandler.ts'
import css from './RatingStatusSettings.module.css'

const entity = 'salesOpportunityRatingStatus'
const fields = { id: null, name: null, ratingValue: null, comment: null } as const
type RatingStatus = RecordOf<typeof entity, typeof fields>
type Typed = Partial<Pick<RatingStatus, 'name' | 'ratingValue' | 'comment'>>

/** The stages of a sales opportunity with their probabilities. A row is saved when the user leaves it. */
export function RatingStatusSettings() {
  const t = useT()
  const { data } = useDataProvider({ live: true, entity, data: fields })
  const [save] = useDataMutation({ entity, responseData: fields })
  const [addedId, setAddedId] = useState<string>()
  const add = async () => {
    const { saved } = await save({ name: '', ratingValue: 0 })
    setAddedId(saved?.id)
  }
  return (
    <CollapsibleSection
      defaultOpen
      title={t('COMMON.RATED_STATUS')}
      headerBar={<ActionIconButton action="add" onClick={() => void add()} />}
    >
      <ul className={css.statuses}>
        {data
          .toSorted((a, b) => a.ratingValue - b.ratingValue)
          .map((status) => (
            <StatusRow key={status.id} status={status} isNew={status.id === addedId} />
          ))}
      </ul>
    </CollapsibleSection>
  )
}

function StatusRow({ status, isNew }: { status: RatingStatus; isNew: boolean }) {
  const t = useT()
  const [save] = useDataMutation({ entity, responseData: fields })
  const remove = useMaskDeleteHandler({ entity, id: status.id }, { onDeleted: () => {} })
  const [draft, setDraft] = useState<{ values: Typed; isSaved?: boolean }>()
  useUnsavedWords(!!draft && !draft.isSaved)
  // Keeps the typed values until the saved record arrives.
  const [known, setKnown] = useState(status)
  if (known !== status) {
    setKnown(status)
    if (draft?.isSaved) setDraft(undefined)
  }
  const { name, ratingValue, comment } = { ...status, ...draft?.values }
  const type = (typed: Typed) => setDraft({ values: { ...draft?.values, ...typed } })

  const store = async () => {
    if (!draft || draft.isSaved) return
    const values = { ...draft.values }
    if ('ratingValue' in values) values.ratingValue = roundProbability(values.ratingValue ?? 0)
    const sent = { values }
    setDraft(sent)
    const { saved } = await save({ id: status.id, ...values })
    if (saved) setDraft((now) => (now === sent ? { values, isSaved: true } : now))
  }
  return (
    <li className={css.status} {...useFocusWithin({ onLeave: () => void store() })}>
      <NumberInput
        // A new row receives the focus, so that the user can describe it.
        autoFocus={isNew}
        label={t('INPUTS.VALUE')}
        unit="%"
        maximumFractionDigits={0}
        value={ratingValue}
        onChange={(value) => type({ ratingValue: value })}
      />
      <LabeledInput
        label={t('INPUTS.DESCRIPTION')}
        value={name ?? ''}
        onChange={({ target }) => type({ name: target.value })}
      />
      <LabeledInput
        label={t('COMMON.COMMENT')}
        value={comment ?? ''}
        onChange={({ target }) => type({ comment: target.value })}
      />
      <RemoveButton onClick={() => void remove()} />
    </li>
  )
}
