import type { PickerProps } from './FixedDataPicker.tsx'
import { SimpleEntityPicker } from './SimpleEntityPicker.tsx'

interface Props extends PickerProps {
  /** The company whose departments are offered; without it all departments. */
  partner?: { entity: string; id: number }
}

const variables: Record<string, string> = { customer: 'kundenCode', supplier: 'lieferantenCode' }

export function DepartmentPicker({ partner, ...picker }: Props) {
  const variable = partner && variables[partner.entity]
  return (
    <SimpleEntityPicker {...picker} entity="department" vars={variable ? { [variable]: [partner.id] } : undefined} />
  )
}
