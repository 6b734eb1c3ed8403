import { useState } from 'react'
import { roundProbability } from '../../data/opportunityRating.ts'
import { useDataMutation } from '../../data/save.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import type { RecordOf } from '../../model/fields.ts'
import { ActionIconButton, RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import { FormForFields } from '../fields/binding.tsx'
import { Field } from '../fields/Field.tsx'
import { NumberField } from '../fields/NumberField.tsx'
import { useMaskDeleteHandler } from '../frame/useMaskDeleteHandler.ts'
import type { RecordEditor } from '../saving/recordEditor.ts'
import { useKeptForm, useRecordEditor } from '../saving/useRecordEditor.ts'
import css from './RatingStatusSettings.module.css'

const entity = 'salesOpportunityRatingStatus'
const fields = { id: null, name: null, ratingValue: null, comment: null } as const
type RatingStatus = RecordOf<typeof entity, typeof fields>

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
  const [save] = useDataMutation({ untyped: true, entity, responseData: fields })
  const remove = useMaskDeleteHandler({ entity, id: status.id }, { onDeleted: () => {} })
  const place = `${entity} ${status.id}`
  const form = useKeptForm(place, status)
  const editor = useRecordEditor(
    form,
    status,
    {
      send: ({ changes: { ratingValue, ...changes } }) =>
        save({
          id: status.id,
          ...changes,
          ...(ratingValue !== undefined && { ratingValue: roundProbability(ratingValue ?? 0) }),
        }),
    },
    { hasSaveButton: false, place: useInputKeeper<RecordEditor>(place) },
  )
  return (
    <li
      className={css.status}
      {...useFocusWithin({ onEnter: editor.comeBack, onLeave: () => void editor.saveTyped() })}
    >
      <FormForFields form={form}>
        <NumberField
          // A new row receives the focus, so that the user can describe it.
          autoFocus={isNew}
          disabled={false}
          name="ratingValue"
          label="INPUTS.VALUE"
          unit="%"
          maximumFractionDigits={0}
        />
        <Field name="name" label="INPUTS.DESCRIPTION" disabled={false} />
        <Field name="comment" label="COMMON.COMMENT" disabled={false} />
      </FormForFields>
      <RemoveButton onClick={() => void remove()} />
    </li>
  )
}
