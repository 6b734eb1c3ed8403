import type { AnyRecord } from '../../data/request.ts'
import { invariant } from '../../lib/invariant.ts'
import type { EntityType } from '../../model/index.ts'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { useMaskKind } from '../mask.tsx'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

/** The list of topics for each kind of record. */
const kinds: Partial<Record<EntityType, string>> = {
  note: 'NOTIZ',
  callMemo: 'TELEFONAT',
  task: 'WHATTODO',
  appointment: 'TERMIN',
  eMail: 'EMAIL',
  document: 'DOKUMENT',
}

/** The server uses topic 0 for "no topic". */
const chosenTopic = (topics: AnyRecord[] | null | undefined) => (topics?.[0]?.id ? topics[0] : undefined)

interface Props extends NamedPickerFieldProps {
  /** The kind of record whose topics are offered; by default that of the form. */
  type?: EntityType
}

/** Picks the topic of a record. The field stores a list, but users choose a single topic. */
export function TopicPickerField({ type, ...field }: Props) {
  const { entity = type } = useMaskKind()
  const typeOfCrm = kinds[type ?? entity!]
  invariant(typeOfCrm, 'topicPicker is missing a mapping for the requested topic type')
  return (
    <PickerField
      label="COMMON.CATEGORY"
      picker={<SimpleEntityPicker entity="topicSimple" vars={{ typeOfCrm }} sortBy="name" sortFixedData />}
      toItem={chosenTopic}
      fromItem={(topic) => [topic]}
      text={(topics) => chosenTopic(topics)?.name}
      empty={null}
      {...field}
    />
  )
}
