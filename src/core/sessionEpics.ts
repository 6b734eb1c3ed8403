/*
 * Turns a stream of actions into work on the local database: reloading or patching the signed-in
 * user, signing out, and running replication. Each epic filters the stream for its own action
 * type, and one merged subscription drives them together. They meet in the `usermeta` document,
 * which the user epics write and the replication epic watches. Failures of the user and sign-out
 * tasks are logged and swallowed, because an error in the merged stream would end every epic.
 */
import { type ApolloClient, gql } from '@apollo/client'
import {
  catchError,
  combineLatest,
  concatMap,
  defer,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  merge,
  type Observable,
  type Subscription,
  switchMap,
} from 'rxjs'
import { type UserAction, UserActionType } from './actions.ts'
import { cleanupDatabase, isSameUser, type LocalDatabase, type SessionUser } from './database.ts'
import { replicateTenant } from './replication.ts'

interface EpicDependencies {
  db: LocalDatabase
}
type Epic = (actions: Observable<UserAction>, dependencies: EpicDependencies) => Observable<unknown>

/** Handles the actions of the screens for the lifetime of the page. */
export const startSessionEpics = (actions: Observable<UserAction>, dependencies: EpicDependencies): Subscription =>
  merge(...[refreshUser, updateUser, signOut, replicate].map((epic) => epic(actions, dependencies))).subscribe()

/** Reloads the user from the server. Only the last request counts. */
const refreshUser: Epic = (actions, { db }) =>
  actions.pipe(
    only(UserActionType.REFRESH),
    switchMap(({ data: { id, client } }) =>
      attempt('Failed to update user meta data.', async () => ({ id, changes: await fetchUser(client, id) })),
    ),
    // Another user may have signed in during the request.
    concatMap(({ id, changes }) =>
      changeUser(db, (user) => (user.benutzerCode === id ? { ...user, ...changes } : user)),
    ),
  )

/**
 * `concatMap` queues the patches, so two quick updates are applied in the order they were sent.
 */
const updateUser: Epic = (actions, { db }) =>
  actions.pipe(
    only(UserActionType.UPDATE),
    concatMap(({ data }) => changeUser(db, (user) => ({ ...user, ...data }))),
  )

/**
 * A failed cleanup is logged and ends quietly, so a later logout action can try again.
 */
const signOut: Epic = (actions, { db }) =>
  actions.pipe(
    only(UserActionType.LOGOUT),
    concatMap(() => attempt('Failed to sign out.', () => cleanupDatabase(db, { hasSignedOut: true }))),
  )

/** Replicates the tenant of this tab while a user is signed in who belongs to it. */
const replicate: Epic = (actions, { db }) => {
  const tenant = actions.pipe(
    only(UserActionType.CHANGE_TENANT),
    map(({ data }) => data.tenantId),
  )
  // Changes that `isSameUser` treats as the same user are held back, because each emission would
  // make `switchMap` below restart the replication.
  const user = db.local$('usermeta').pipe(
    map((document) => document?.user),
    distinctUntilChanged((last, next) => last === next || isSameUser(last, next)),
  )
  // Waits for a value from both streams, so nothing replicates before the first tenant action. A
  // new tenant or user cancels the running replication. A null tenant, no user, or a tenant
  // missing from `mandanten` leaves none running.
  return combineLatest([tenant.pipe(distinctUntilChanged()), user]).pipe(
    switchMap(([tenantId, worker]) =>
      tenantId !== null && worker?.mandanten.some(({ code }) => code === tenantId)
        ? replicateTenant(db, tenantId)
        : EMPTY,
    ),
  )
}

/**
 * The type guard narrows the action, so that later steps can read that type's `data` without a
 * cast.
 */
const only = <T extends UserActionType>(type: T) =>
  filter((action: UserAction): action is Extract<UserAction, { type: T }> => action.type === type)

/** Logs a failure and ends without an error, so that the epic also handles the next action. */
const attempt = <T>(problem: string, task: () => Promise<T>) =>
  defer(task).pipe(
    catchError((error: Error) => {
      console.error(`${problem} Reason: ${error.message}`)
      return EMPTY
    }),
  )

/**
 * Works on the user that is stored when the write runs. Without a document or a user, `change` is
 * not called.
 */
const changeUser = (db: LocalDatabase, change: (user: SessionUser) => SessionUser) =>
  attempt('Failed to update user meta data.', () =>
    db.modifyLocal('usermeta', (document) =>
      document?.user ? { ...document, user: change(document.user) } : undefined,
    ),
  )

/**
 * Selects the user with a JSON filter: id 7 becomes `[{"code":{"$eq":7}}]`. An empty result
 * throws, so `attempt` logs it and the stored user stays as it is.
 */
async function fetchUser(client: Pick<ApolloClient, 'query'>, id: number): Promise<Partial<SessionUser>> {
  const { data } = await client.query<{ getBenutzer: { data: Partial<SessionUser>[] } }>({
    query: GET_CURRENT_USER,
    variables: { filter: JSON.stringify([{ code: { $eq: id } }]) },
    fetchPolicy: 'no-cache',
  })
  const user = data?.getBenutzer.data[0]
  if (!user) throw new Error('No user returned in the response')
  return user
}

/** Maps the server's fields to the names in `SessionUser`. */
const GET_CURRENT_USER = gql`
  query GetCurrentUser($filter: String) {
    getBenutzer(filter: $filter) {
      data {
        shortName: zeichen
        salutation: briefAnrede
        firstName: vorname
        lastName: nachname
        displayName: anzeigename
        phone: telefon
        email: eMail
        departmentName: abteilung
        isMaster: master
        supplierCode: lieferantenCode
        vacationApproverId: urlaubsgenehmigerCode
        vacationApprover: urlaubsgenehmiger {
          id: code
          firstName: vorname
          lastName: nachname
          shortName: zeichen
          displayName: anzeigename
        }
        vactationEntitlement: urlaubsanspruch {
          id: code
          jahr
          anspruch
          userId: benutzerCode
          bisJetzt
          vorjahr
        }
      }
    }
  }
`
