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

/** What a screen asks of the session; the session epics do the work. */
export type UserAction =
  | { type: UserActionType.REFRESH; data: { id: number; client: Pick<ApolloClient, 'query'> } }
  | { type: UserActionType.LOGOUT }
  | { type: UserActionType.UPDATE; data: Partial<SessionUser> }
  | { type: UserActionType.CHANGE_TENANT; data: { tenantId: number | null } }

/** Reads the user anew from the server, through the client that is his. */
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

/** The store keeps no state: it carries actions to whoever handles them. */
export function createActionStore(): { dispatch: Dispatch; actions: Observable<UserAction> } {
  const dispatched = new Subject<UserAction>()
  return {
    dispatch: (action) => dispatched.next(action),
    // The queue keeps the order when a handler dispatches while an action is still being delivered.
    actions: dispatched.pipe(observeOn(queueScheduler)),
  }
}

const DispatchContext = createContext<Dispatch>(() => {})
export const DispatchProvider = DispatchContext.Provider
export const useDispatch = () => use(DispatchContext)
