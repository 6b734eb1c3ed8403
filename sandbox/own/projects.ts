// Access groups. Each project stores the groups that can see it. Sub-projects follow their main project.
import { own } from '../context.ts'
import { genericMutation } from '../generic.ts'
import type { Row } from '../store.ts'

const upsert = genericMutation('projectAccessGroup', 'upsertProjectAccessGroup')!

export default {
  upsertProjectAccessGroup: own((args, context) => {
    const { store, user } = context
    const { projects = {}, users = {} } = args.relations ?? {}
    const saved = upsert({ input: args.input, drySave: args.drySave }, context) as Row
    if (args.drySave) return saved
    const { add, remove, setAll, unsetAll } = projects
    const members = [
      ...((saved.users ?? []) as Row[]).filter(({ code }) => !users.remove?.includes(code)),
      ...(users.add ?? []).map((code: number) => store.get('user', code)),
    ]
    const group = store.put('projectAccessGroup', { code: saved.code, users: members }, { by: user.code })
    for (const project of store.all('project').slice()) {
      const head = project.parentProjektCode || project.code
      const isAdded = setAll || add?.includes(head)
      if (!isAdded && !unsetAll && !remove?.includes(head)) continue
      const others = ((project.projectAccessGroups ?? []) as Row[]).filter(({ code }) => code !== group.code)
      const projectAccessGroups = isAdded ? [...others, group] : others
      store.put('project', { code: project.code, projectAccessGroups }, { by: user.code })
    }
    return group
  }),
}
