import { type KeyboardEvent, type MouseEvent, use, useCallback, useState } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { afterClick } from '../../lib/dom.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { TextEditor } from '../../ui/fields/TextEditor.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import { isHtmlText } from '../../ui/richText/emailHtml.ts'
import { SafeHtml } from '../../ui/richText/SafeHtml.tsx'
import { useShownMentions } from '../../ui/richText/useShownMentions.ts'
import { useMaskController } from '../fields/binding.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import { clickedPlace, indexOfPlace, rangeOfPlace, type TextPlace } from './clickedPlace.ts'
import css from './preview.module.css'
import { StoredText } from './StoredText.tsx'
import { EditEventsContext } from './useSelfSaving.ts'

interface Props {
  name: string
  /** The label of the button that adds a text. An existing text is shown without a label. */
  label?: TextKey
  /** "text" has no formatting. */
  mode?: 'rich' | 'text'
  /** Whether the editor is open, for a caller that has its own button for an empty text. */
  editing?: [boolean, (isEditing: boolean) => void]
}

/** A long text that turns into an editor on click. */
export function PreviewRichTextInput({ name, label, mode = 'rich', editing }: Props) {
  const { value, onChange, error } = useMaskController({ name }).field
  const ownState = useState(false)
  const [isEditing, setEditing] = editing ?? ownState
  const [place, setPlace] = useState<TextPlace>()
  const edit = (clicked?: TextPlace) => {
    setPlace(clicked)
    setEditing(true)
  }
  // The editor stays open while the user looks into another window.
  const stay = useFocusWithin({ onLeave: () => document.hasFocus() && afterClick(() => setEditing(false)) })
  return (
    <div
      className={css.long}
      data-field={name}
      data-invalid={error ? '' : undefined}
      title={error}
      {...use(EditEventsContext)}
      onKeyDownCapture={leaveWithKeys}
    >
      {!isEditing ? (
        <MaskLongText name={name} label={label} value={value} onEdit={edit} />
      ) : mode === 'rich' ? (
        <div {...stay}>
          <RichText value={value ?? ''} place={place} onChange={onChange} />
        </div>
      ) : (
        <div {...stay}>
          <PlainText value={value ?? ''} place={place} onChange={onChange} />
        </div>
      )}
    </div>
  )
}

/** Ctrl+Enter saves the text, as in a form. */
function leaveWithKeys(event: KeyboardEvent) {
  if (!isCtrlEnter(event)) return
  event.preventDefault()
  event.stopPropagation()
  ;(event.target as HTMLElement).blur()
}

interface LongTextProps extends Pick<Props, 'name' | 'label'> {
  value?: string | null
  disabled?: boolean
  onEdit: (clicked?: TextPlace) => void
}

const MaskLongText = withMaskLock(function LongText({ label = 'MASK.ADD_TO', value, disabled, onEdit }: LongTextProps) {
  const t = useT()
  if (value)
    return (
      // A click on a link opens it. Keyboard users can edit the text in the form.
      <div
        className={css.read}
        data-disabled={disabled ? '' : undefined}
        onClick={({ target, currentTarget }: MouseEvent) =>
          !disabled && !(target as Element).closest('a') && onEdit(clickedPlace(currentTarget))
        }
      >
        {isHtmlText(value) ? <FormattedText html={value} /> : <StoredText value={value} />}
      </div>
    )
  return disabled ? null : <BaseActionButton icon={<AddIcon size={20} />} title={t(label)} onClick={() => onEdit()} />
})

const FormattedText = ({ html }: { html: string }) => <SafeHtml html={useShownMentions(html)} className={css.stored} />

interface EditorProps {
  value: string
  /** Where the user has clicked to edit the text. */
  place?: TextPlace
  onChange: (text: string) => void
}

function PlainText({ value, place, onChange }: EditorProps) {
  const start = useCallback(
    (field: HTMLInputElement | null) => {
      if (!field) return
      const index = indexOfPlace(field.value, place)
      field.focus()
      field.setSelectionRange(index, index)
    },
    [place],
  )
  return (
    <LabeledInput
      ref={start}
      multilineWithDynamicHeight
      minRows={4}
      value={value}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}

const RichText = ({ value, place, onChange }: EditorProps) => (
  <TextEditor
    autoFocus
    minRows={4}
    value={value}
    onChange={onChange}
    onInitialized={({ text, setPlace }) => setPlace(rangeOfPlace(text, place))}
  />
)
