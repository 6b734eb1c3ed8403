import { expect, test } from 'vitest'
import { fieldsOf } from './fieldsOf.ts'

const { Field, DateField, PickerField } = fieldsOf({ id: null, name: null, address: { city: null } } as const)

test('fields that the form does not load are a compile error', () => {
  const fields = [
    <Field key="1" name="name" label="COMMON.NAME" />,
    <Field key="2" name="address.city" label="COMMON.CITY" />,
    <PickerField key="3" name="address" label="COMMON.CITY" picker={<i />} />,
    // @ts-expect-error the form does not load this field of the entity
    <DateField key="4" name="birthdayDate" label="COMMON.NOTE" />,
    // @ts-expect-error the form does not load this part of the record
    <Field key="5" name="address.street" label="COMMON.STREET" />,
  ]
  expect(fields).toHaveLength(5)
})
