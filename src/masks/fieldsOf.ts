import type { ReactNode } from 'react'
import type { FieldPath } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import { BusinessPartnerPickerField } from './BusinessPartnerPickerField.tsx'
import { CheckField, type CheckFieldProps } from './CheckField.tsx'
import { ChoiceField, type ChoiceFieldProps } from './ChoiceField.tsx'
import { ContactPickerField } from './ContactPickerField.tsx'
import { DateField, type DateFieldProps } from './DateField.tsx'
import { Field, type FieldProps } from './Field.tsx'
import { NumberField, type NumberFieldProps } from './NumberField.tsx'
import { PickerField, type PickerFieldProps } from './PickerField.tsx'
import * as pickerFields from './pickerFields.tsx'

/** A field whose name the entity must have; dotted names are checked step by step. */
type FieldOf<E extends EntityType, Props> = <const Name extends string>(
  props: Omit<Props, 'name'> & { name: Name & FieldPath<E, Name> },
) => ReactNode

/** `CurrencyPickerField` and all others that stand in more than one form. */
const namedPickerFields = { ...pickerFields, BusinessPartnerPickerField, ContactPickerField }

type Fields<E extends EntityType> = {
  [Name in keyof typeof namedPickerFields]: FieldOf<E, Parameters<(typeof namedPickerFields)[Name]>[0]>
} & {
  /** A text, or with `format` and `parse` anything that is typed. */
  Field: FieldOf<E, FieldProps>
  NumberField: FieldOf<E, NumberFieldProps>
  DateField: FieldOf<E, DateFieldProps>
  CheckField: FieldOf<E, CheckFieldProps>
  /** A few choices that are all seen at once. */
  ChoiceField: FieldOf<E, ChoiceFieldProps>
  /** A record or value that is found in a picker. */
  PickerField: FieldOf<E, PickerFieldProps>
}

/** The fields of a form, one line each: `const { Field } = fieldsOf<'contact'>()`. */
export const fieldsOf = <E extends EntityType>() =>
  ({
    Field,
    NumberField,
    DateField,
    CheckField,
    ChoiceField,
    PickerField,
    ...namedPickerFields,
  }) as unknown as Fields<E>
