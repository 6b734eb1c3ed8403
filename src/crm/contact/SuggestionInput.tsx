import Autocomplete from '@mui/material/Autocomplete'
import type { Ref } from 'react'
import { MaskLabeledInput } from '../../masks/fields/Field.tsx'
import type { LabeledInputProps } from '../../ui/fields/LabeledInput.tsx'
import css from './SuggestionInput.module.css'

interface Props extends Pick<LabeledInputProps, 'label' | 'error' | 'required' | 'inputMode' | 'placeholder'> {
  value?: string | null
  onChange: (text: string) => void
  options: string[]
  /** Set if `options` already match the text. */
  areFiltered?: boolean
  /** Shows the options when the field gets the focus. */
  openOnFocus?: boolean
  onBlur?: () => void
  ref?: Ref<HTMLDivElement>
}

/** A text field with suggestions. Other texts are allowed, too. */
export function SuggestionInput({
  value,
  onChange,
  options,
  areFiltered = false,
  openOnFocus = false,
  onBlur,
  ref,
  ...field
}: Props) {
  const text = value ?? ''
  return (
    <Autocomplete
      freeSolo
      disableClearable
      openOnFocus={openOnFocus}
      options={options}
      filterOptions={areFiltered ? (all) => all : undefined}
      value={text}
      inputValue={text}
      onInputChange={(_, typed, reason) => reason === 'input' && onChange(typed)}
      onChange={(_, chosen) => onChange(chosen)}
      onBlur={onBlur}
      ref={ref}
      slotProps={{ paper: { className: css.paper }, listbox: { className: css.list } }}
      renderInput={({ slotProps: { input, htmlInput } }) => {
        // `MaskLabeledInput` sets these itself, depending on the form.
        const { className: _, disabled: __, ...native } = htmlInput
        return (
          <div ref={input.ref}>
            <MaskLabeledInput {...field} id={native.id} inputProps={native} />
          </div>
        )
      }}
    />
  )
}
