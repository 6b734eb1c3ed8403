export function CustomFieldsForm() {
  return null
}
