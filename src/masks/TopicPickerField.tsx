import { invariant } from '../lib/invariant.ts'
import type { EntityType } from '../model/index.ts'
import { SimpleEntityPicker } from '../pickers/SimpleEntityPicker.tsx'
import { useMaskKind } from './mask.tsx'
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
      toItem={(topics) => topics?.[0]}
      fromItem={(topic) => [topic]}
      text={(topics) => topics?.[0]?.name}
      empty={null}
      {...field}
    />
  )
}
