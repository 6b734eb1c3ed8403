import { useRef, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { isWindowChange, selectAll } from '../../ui/fields/fieldEntry.ts'
import { Field, type FieldProps } from './Field.tsx'
import { isMarkAdded, topicMarkOf, withTopicMark } from './topicMarks.ts'

/** The title of a record that also contains its topic. */
export function TitleField(props: FieldProps) {
  const { getValues } = useFormContext()
  const typed = useRef<string>(undefined)
  /** The text while the user is in the field. A topic that arrives meanwhile must not move the caret. */
  const [shown, show] = useState<string>()
  const markOf = () => topicMarkOf(getValues('topicMarkList'))
  const isMarkHidden = (title: string) => shown !== undefined && isMarkAdded(title, shown, markOf())
  return (
    <Field
      {...props}
      format={(title) => (isMarkHidden(title ?? '') ? shown! : (title ?? ''))}
      parse={(text) => (isMarkHidden(getValues(props.name) ?? '') ? withTopicMark(text, markOf()!) : text)}
      onFocus={(event) => {
        const { value } = event.currentTarget
        show(value)
        // The topic alone is no title yet: typing replaces it.
        if (value && value === markOf() && value !== typed.current) selectAll(event)
      }}
      onInput={({ currentTarget: { value } }) => {
        typed.current = value
        show(value)
      }}
      onBlur={(event) => isWindowChange(event) || show(undefined)}
    />
  )
}
