// Vacation requests and the users who can approve them.
import { GraphQLError } from 'graphql'
import { hasUserRight, serverUserRight, UserRight } from '../../src/data/rights.ts'
import { own } from '../context.ts'
import { list, listOf } from '../query.ts'
import type { Row } from '../store.ts'

/** The names of rights in requests, with their position in a user's rights text. */
const rights = Object.fromEntries(
  Object.entries(UserRight).map(([name, place]) => [serverUserRight(name as keyof typeof UserRight), Number(place)]),
)

export default {
  // Refuses the whole request if one day is already taken. Each day must be approved.
  upsertVacationRequest: own(({ input }, { store, user }) => {
    const days: { datum: string; benutzerCode: number }[] = input.vacationDays
    const taken = days.find(({ datum, benutzerCode }) =>
      store.pointing('vacation', 'benutzerCode', benutzerCode).some((row) => String(row.datum).startsWith(datum)),
    )
    if (taken)
      throw new GraphQLError(`Für den ${taken.datum} gibt es schon Urlaub.`, { extensions: { code: 'IN_USE' } })
    const datumAntrag = new Date().toISOString()
    const vacationDays = days.map((day) =>
      store.put(
        'vacation',
        { ...day, datum: `${day.datum}T00:00:00.000Z`, datumAntrag, datumGenehmigung: null, notiz: '' },
        { by: user.code },
      ),
    )
    return { vacationDays }
  }),

  getBenutzer: own(({ filterUserRights, ...args }, { store }) => {
    const wanted = (filterUserRights ?? []) as { userRight: string; state: boolean }[]
    const hasAll = ({ rechte }: Row) =>
      wanted.every(({ userRight, state }) => hasUserRight(rights[userRight]!, String(rechte)) === state)
    return wanted.length ? listOf('user', store.all('user').filter(hasAll), args, store) : list('user', args, store)
  }),
}
