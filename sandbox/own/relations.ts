// Relations between companies. One upsert creates both directions.
import { own } from '../context.ts'
import { genericMutation } from '../generic.ts'

const upsert = genericMutation('addressConnection', 'upsertAdressVerknuepfung')!

export default {
  upsertAdressVerknuepfung: own((args, context) => {
    const { input, reverseConnectionId } = args
    const saved = upsert(args, context)
    if (!input.code && reverseConnectionId)
      context.store.put(
        'addressConnection',
        {
          sdObjTypeA: input.sdObjTypeB,
          sdObjMemberCodeA: input.sdObjMemberCodeB,
          sdObjTypeB: input.sdObjTypeA,
          sdObjMemberCodeB: input.sdObjMemberCodeA,
          verknuepfungCode: reverseConnectionId,
        },
        { by: context.user.code },
      )
    return saved
  }),
}
