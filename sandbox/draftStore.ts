// Drafts that the client edits until it saves or discards them. Each operation returns the whole draft.
import { GraphQLError } from 'graphql'
import { type Context, own } from './context.ts'

export function draftStore<Draft extends { id: string }>() {
  const sandboxes = new WeakMap<object, Map<string, Draft>>()
  const draftsOf = ({ sandbox }: Context) => {
    const drafts = sandboxes.get(sandbox) ?? new Map<string, Draft>()
    sandboxes.set(sandbox, drafts)
    return drafts
  }
  return {
    add(draft: Draft, context: Context) {
      draftsOf(context).set(draft.id, draft)
      return draft
    },
    find: (id: string, context: Context) => draftsOf(context).get(id),
    drop: (id: string, context: Context) => draftsOf(context).delete(id),
    /**
     * Defines an operation. Its result replaces the draft. An operation that can remove the draft does so unless the
     * client refuses.
     */
    change: (args: string, act: (draft: Draft, args: any, context: Context) => Draft) =>
      own(args, (given, context) => {
        const draft = draftsOf(context).get(given.id)
        if (!draft)
          throw new GraphQLError('Den Entwurf gibt es nicht mehr.', { extensions: { code: 'SHADOW_NOT_FOUND' } })
        const next = act(draft, given, context)
        if (args.includes('removeShadowBzObject') && given.removeShadowBzObject !== false)
          draftsOf(context).delete(draft.id)
        else draftsOf(context).set(draft.id, next)
        return next
      }),
  }
}
