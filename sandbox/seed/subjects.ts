// The company, contact and project of a record. They always match.
import { inServerWords } from '../model.ts'
import type { Kit } from './kit.ts'
import type { Random } from './random.ts'

export type Subject = {
  type?: 'KUNDE' | 'LIEFERANT'
  company?: number
  contact?: number
  project?: number
  step?: number
}

/** The number of companies with many records, so that their lists are not empty. */
const regulars = 25

export function subjectsOf({ customers, all, pointing }: Kit) {
  const personAt = (r: Random, type: string, company: number) => {
    const people = pointing('contact', 'geschaeftspartnerCode', company).filter(
      ({ sdObjType, entlassen }) => sdObjType === type && !entlassen,
    )
    return people.length && r.chance(0.9) ? (r.chance(0.7) ? people[0]! : r.pick(people)).code : undefined
  }
  const oneOf = (r: Random, count: number) => r.int(1, r.chance(0.5) ? Math.min(regulars, count) : count)

  const company = (r: Random, type: 'KUNDE' | 'LIEFERANT'): Subject => {
    const code = oneOf(r, type === 'KUNDE' ? customers : all('supplier').length)
    return { type, company: code, contact: personAt(r, type, code) as number }
  }
  /** A customer, a supplier, or a project with its customer. */
  const any = (r: Random, { projects: share = 0.35, suppliers = 0.15 } = {}): Subject => {
    if (!r.chance(share)) return company(r, r.chance(suppliers) ? 'LIEFERANT' : 'KUNDE')
    // Selected by index and not by key, because tests can add projects.
    const projects = all('project')
    const project = projects[oneOf(r, projects.length) - 1]!
    const steps = r.chance(0.4) ? pointing('projectProcess', 'projektCode', project.code) : []
    return {
      type: 'KUNDE',
      step: steps.length ? (r.pick(steps).code as number) : undefined,
      company: project.kundenCode as number,
      contact: personAt(r, 'KUNDE', project.kundenCode as number) as number,
      project: project.code as number,
    }
  }
  return { any, company }
}

/** Converts a subject to the fields of an entity. 0 means none. */
export const about = (entity: string, { type, company, contact, project, step }: Subject) =>
  inServerWords(entity, {
    businessPartnerType: type ?? null,
    businessPartnerId: company ?? 0,
    contactId: contact ?? 0,
    projectId: project ?? 0,
    projectProcessId: step ?? 0,
  })
