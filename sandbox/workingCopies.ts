// Drafts that the client edits until it saves or discards them. Each operation returns the whole draft.
import { GraphQLError } from 'graphql'
import { type Context, own } from './context.ts'

export function workingCopies<Copy extends { id: string }>() {
  const sandboxes = new WeakMap<object, Map<string, Copy>>()
  const copiesOf = ({ sandbox }: Context) => {
    const copies = sandboxes.get(sandbox) ?? new Map<string, Copy>()
    sandboxes.set(sandbox, copies)
    return copies
  }
  return {
    add(copy: Copy, context: Context) {
      copiesOf(context).set(copy.id, copy)
      return copy
    },
    find: (id: string, context: Context) => copiesOf(context).get(id),
    drop: (id: string, context: Context) => copiesOf(context).delete(id),
    /**
     * Defines an operation. Its result replaces the draft. An operation that can remove the draft does so unless the
     * client refuses.
     */
    change: (args: string, act: (copy: Copy, args: any, context: Context) => Copy) =>
      own(args, (given, context) => {
        const copy = copiesOf(context).get(given.id)
        if (!copy)
          throw new GraphQLError('Die Arbeitskopie gibt es nicht mehr.', { extensions: { code: 'SHADOW_NOT_FOUND' } })
        const next = act(copy, given, context)
        if (args.includes('removeShadowBzObject') && given.removeShadowBzObject !== false)
          copiesOf(context).delete(copy.id)
        else copiesOf(context).set(copy.id, next)
        return next
      }),
  }
}
