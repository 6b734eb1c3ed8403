import type { ReactNode } from 'react'
import {
  BusinessPartnerPickerField,
  CustomerPickerField,
  SupplierPickerField,
} from '../fields/BusinessPartnerPickerField.tsx'
import { MaskController } from '../fields/binding.tsx'
import { CheckField, type CheckFieldProps } from '../fields/CheckField.tsx'
import { ChoiceField, type ChoiceFieldProps } from '../fields/ChoiceField.tsx'
import { ContactPickerField } from '../fields/ContactPickerField.tsx'
import { DateField, type DateFieldProps } from '../fields/DateField.tsx'
import { Field, type FieldProps } from '../fields/Field.tsx'
import { NumberField, type NumberFieldProps } from '../fields/NumberField.tsx'
import { PickerField, type PickerFieldProps } from '../fields/PickerField.tsx'
import { PositionPickerField } from '../fields/PositionPickerField.tsx'
import { ProjectPickerField, ProjectProcessPickerField } from '../fields/ProjectPickerField.tsx'
import * as pickerFields from '../fields/pickerFields.tsx'
import { TextEditorField, type TextEditorFieldProps } from '../fields/TextEditorField.tsx'
import { TitleField } from '../fields/TitleField.tsx'
import { TopicPickerField } from '../fields/TopicPickerField.tsx'
import { InfoField, type InfoFieldProps, PreviewTextSection } from '../preview/InfoCards.tsx'
import { PreviewRichTextInput } from '../preview/PreviewRichTextInput.tsx'

/** Finds a dotted name in the fields that a form loads. */
type Loaded<S, Name extends string> = Name extends `${infer Head}.${infer Rest}`
  ? Head extends keyof S
    ? [Loaded<S[Head], Rest>] extends [never]
      ? never
      : Name
    : never
  : Name extends keyof S
    ? Name
    : never

type FieldOf<S, Props> = <const Name extends string>(
  props: Omit<Props, 'name'> & { name: Name & Loaded<S, Name> },
) => ReactNode

/** The preset picker fields, such as `CurrencyPickerField`. */
const namedPickerFields = {
  ...pickerFields,
  CustomerPickerField,
  SupplierPickerField,
  BusinessPartnerPickerField,
  ContactPickerField,
  PositionPickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
  TopicPickerField,
}

type Fields<S> = {
  [Name in keyof typeof namedPickerFields]: FieldOf<S, Parameters<(typeof namedPickerFields)[Name]>[0]>
} & {
  /** A text, or any typed value with `format` and `parse`. */
  Field: FieldOf<S, FieldProps>
  /** The title of a record with a topic. */
  TitleField: FieldOf<S, FieldProps>
  /** A formatted text. */
  TextEditorField: FieldOf<S, TextEditorFieldProps>
  NumberField: FieldOf<S, NumberFieldProps>
  DateField: FieldOf<S, DateFieldProps>
  CheckField: FieldOf<S, CheckFieldProps>
  /** A field that shows all its choices. */
  ChoiceField: FieldOf<S, ChoiceFieldProps>
  /** A record or value from a picker. */
  PickerField: FieldOf<S, PickerFieldProps>
  /** A read-only value in a preview. */
  InfoField: FieldOf<S, InfoFieldProps>
  /** A long read-only text in a preview. */
  PreviewTextSection: FieldOf<S, Parameters<typeof PreviewTextSection>[0]>
  /** A long text in a preview that turns into an editor on click. */
  PreviewRichTextInput: FieldOf<S, Parameters<typeof PreviewRichTextInput>[0]>
  /** Any other control. */
  MaskController: FieldOf<S, Parameters<typeof MaskController>[0]>
}

/**
 * The fields of a form or preview: `const { Field } = fieldsOf(contactFields)`. They only accept names that the form loads. A
 * field that is not loaded would be empty, and a save would overwrite the stored value.
 */
export const fieldsOf = <const S extends object>(_loaded: S) =>
  ({
    Field,
    TitleField,
    TextEditorField,
    NumberField,
    DateField,
    CheckField,
    ChoiceField,
    PickerField,
    InfoField,
    PreviewTextSection,
    PreviewRichTextInput,
    MaskController,
    ...namedPickerFields,
  }) as unknown as Fields<S>
