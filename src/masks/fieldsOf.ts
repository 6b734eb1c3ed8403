import type { ReactNode } from 'react'
import type { FieldPath } from '../model/fields.ts'
import type { EntityType } from '../model/index.ts'
import { CheckField, type CheckFieldProps, ChoiceField, type ChoiceFieldProps } from './CheckField.tsx'
import { Field, type FieldProps } from './Field.tsx'

/** A field whose name the entity must have; dotted names are checked step by step. */
type FieldOf<E extends EntityType, Props> = <const Name extends string>(
  props: Omit<Props, 'name'> & { name: Name & FieldPath<E, Name> },
) => ReactNode

interface Fields<E extends EntityType> {
  /** A text; with `format` and `parse` anything that is typed. */
  Field: FieldOf<E, FieldProps>
  CheckField: FieldOf<E, CheckFieldProps>
  ChoiceField: FieldOf<E, ChoiceFieldProps>
}

/** The fields of a form, for the sections of one entity: `const { Field } = fieldsOf<'contact'>()`. */
export const fieldsOf = <E extends EntityType>() => ({ Field, CheckField, ChoiceField }) as unknown as Fields<E>
