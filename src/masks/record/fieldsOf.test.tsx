import { expect, test } from 'vitest'
import { fieldsOf } from './fieldsOf.ts'

const { Field, DateField, PickerField } = fieldsOf({ id: null, name: null, address: { city: null } } as const)

test('a form shows only fields that it loads: anything else does not compile', () => {
  const fields = [
    <Field key="1" name="name" label="COMMON.NAME" />,
    <Field key="2" name="address.city" label="COMMON.CITY" />,
    <PickerField key="3" name="address" label="COMMON.CITY" picker={<i />} />,
    // @ts-expect-error the entity may have it, the form does not load it
    <DateField key="4" name="birthdayDate" label="COMMON.NOTE" />,
    // @ts-expect-error nor this part of a record
    <Field key="5" name="address.street" label="COMMON.STREET" />,
  ]
  expect(fields).toHaveLength(5)
})
