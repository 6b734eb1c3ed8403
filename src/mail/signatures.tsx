/*
 * Holds the fields of a signature and the picker and footer that load exactly these, so that a
 * signature chosen in either has the `body` to insert.
 */
import type { PickerProps } from '../pickers/FixedDataPicker.tsx'
import { PickerFooter } from '../pickers/PickerFooter.tsx'
import { SimpleEntityPicker } from '../pickers/SimpleEntityPicker.tsx'

export const signatureFields = { id: null, name: null, body: null } as const

export const SignaturePicker = (picker: PickerProps) => (
  <SimpleEntityPicker
    {...picker}
    entity="eMailSignature"
    operationName="GetEmailSignatures"
    data={signatureFields}
    sortBy="name"
    sortFixedData
  />
)

/** The footer of the picker: creates a signature or opens their list. */
export const SignatureFooter = ({ onChange }: Pick<PickerProps, 'onChange'>) => (
  <PickerFooter entity="eMailSignature" data={signatureFields} onChange={onChange} />
)
