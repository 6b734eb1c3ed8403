import type { AnyRecord } from '../../data/request.ts'
import { invariant } from '../../lib/invariant.ts'
import type { EntityType } from '../../model/index.ts'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { useMaskKind } from '../mask.tsx'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

/** Which list of topics each kind of record has. */
const kinds: Partial<Record<EntityType, string>> = {
  note: 'NOTIZ',
  callMemo: 'TELEFONAT',
  task: 'WHATTODO',
  appointment: 'TERMIN',
  eMail: 'EMAIL',
  document: 'DOKUMENT',
}

/** The server's topic 0 is none. */
const chosenTopic = (topics: AnyRecord[] | null | undefined) => (topics?.[0]?.id ? topics[0] : undefined)

interface Props extends NamedPickerFieldProps {
  /** Whose topics; without it those of the form's own kind of record. */
  type?: EntityType
}

/** What a record is about. It holds a list of topics, people choose one. */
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
