import type { PickerProps } from './FixedDataPicker.tsx'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

interface Props extends PickerProps {
  /** Whose departments; without a business partner all of the server. */
  partner?: { entity: string; id: number }
}

const variables: Record<string, string> = { customer: 'kundenCode', supplier: 'lieferantenCode' }

export function DepartmentPicker({ partner, ...picker }: Props) {
  const variable = partner && variables[partner.entity]
  return (
    <SimpleEntityPicker {...picker} entity="department" vars={variable ? { [variable]: [partner.id] } : undefined} />
  )
}
