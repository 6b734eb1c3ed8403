import type { ApolloClient } from '@apollo/client'
import { createContext, use } from 'react'
import { type Observable, observeOn, queueScheduler, Subject } from 'rxjs'
import type { SessionUser } from './database.ts'

export enum UserActionType {
  REFRESH = '[UserAction] Refresh',
  LOGOUT = '[UserAction] Logout',
  UPDATE = '[UserAction] Update',
  CHANGE_TENANT = '[UserAction] Change tenant',
}

/** Requests of the screens to the session. The session epics handle them. */
export type UserAction =
  | { type: UserActionType.REFRESH; data: { id: number; client: Pick<ApolloClient, 'query'> } }
  | { type: UserActionType.LOGOUT }
  | { type: UserActionType.UPDATE; data: Partial<SessionUser> }
  | { type: UserActionType.CHANGE_TENANT; data: { tenantId: number | null } }

/** Reloads the user from the server, with the client of that user. */
export const refreshUserAction = (id: number, client: Pick<ApolloClient, 'query'>): UserAction => ({
  type: UserActionType.REFRESH,
  data: { id, client },
})
/** Signs out in every tab. */
export const logoutAction = (): UserAction => ({ type: UserActionType.LOGOUT })
export const changeTenantAction = (tenantId: number | null): UserAction => ({
  type: UserActionType.CHANGE_TENANT,
  data: { tenantId },
})

type Dispatch = (action: UserAction) => void

/** The store has no state. It only passes actions to their handlers. */
export function createActionStore(): { dispatch: Dispatch; actions: Observable<UserAction> } {
  const dispatched = new Subject<UserAction>()
  return {
    dispatch: (action) => dispatched.next(action),
    // The queue keeps the order when a handler dispatches another action.
    actions: dispatched.pipe(observeOn(queueScheduler)),
  }
}

const DispatchContext = createContext<Dispatch>(() => {})
export const DispatchProvider = DispatchContext.Provider
export const useDispatch = () => use(DispatchContext)
