import type { Assignment } from './fieldSettings.ts'

export type FieldColumn = 'shown' | 'mandatory'
type Changes = Partial<Record<FieldColumn, Partial<Record<Assignment, boolean>>>>

/** Child fields by parent: a process belongs to a project, a position to an order. */
const below: Partial<Record<Assignment, Assignment>> = { project: 'projectProcess', contract: 'position' }
const above: Partial<Record<Assignment, Assignment>> = { projectProcess: 'project', position: 'contract' }

/** Further settings that change with one setting, so that no mandatory field is hidden. */
export function linkedChanges(column: FieldColumn, field: Assignment, isOn: boolean): Changes {
  const [upper, lower] = [above[field], below[field]]
  const turned = (name: Assignment | undefined) => (name ? { [name]: isOn } : {})
  if (column === 'shown')
    return isOn ? { shown: turned(upper) } : { shown: turned(lower), mandatory: { [field]: false, ...turned(lower) } }
  if (isOn)
    return { shown: { [field]: true, ...turned(upper) }, mandatory: field === 'position' ? { contract: true } : {} }
  return field === 'contract' ? { mandatory: { position: false } } : {}
}
