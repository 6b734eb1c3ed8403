import { type ReactNode, useCallback, useEffect, useLayoutEffect, useState } from 'react'
import { createActionStore, DispatchProvider, type UserAction, UserActionType } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { startSessionEpics } from '../core/sessionEpics.ts'
import { useT } from '../i18n/texts.ts'
import { ConfirmDialog } from '../ui/layers/dialogs.tsx'
import { discardSharedInput, hasUnsavedInputInAnyTab, shareUnsavedInput } from '../ui/stack/leaving.ts'
import css from './SessionActionsProvider.module.css'

/**
 * Connects the actions that screens dispatch with the code that handles them. Signing out applies to all tabs, so it
 * asks first if any of them has unsaved text.
 */
export function SessionActionsProvider({ children }: { children: ReactNode }) {
  const t = useT()
  const db = useDatabase()
  const [{ actions, dispatch }] = useState(createActionStore)
  const [waiting, setWaiting] = useState<UserAction>()
  // A layout effect, so that actions from the screens' first effects are not lost.
  useLayoutEffect(() => {
    const epics = startSessionEpics(actions, { db })
    return () => epics.unsubscribe()
  }, [actions, db])
  useEffect(shareUnsavedInput, [])

  const dispatchCarefully = useCallback(
    (action: UserAction) => {
      if (action.type !== UserActionType.LOGOUT) return dispatch(action)
      void hasUnsavedInputInAnyTab().then((isUnsaved) => {
        if (isUnsaved) return setWaiting(action)
        // Closed tabs may have stored some.
        discardSharedInput()
        dispatch(action)
      })
    },
    [dispatch],
  )
  const signOut = () => {
    setWaiting(undefined)
    discardSharedInput()
    dispatch(waiting!)
  }
  return (
    <DispatchProvider value={dispatchCarefully}>
      {children}
      <ConfirmDialog
        open={!!waiting}
        className={css.question}
        title={t('ALERTS.UNSAVED_CHANGES_TITLE')}
        description={t('ALERTS.UNSAVED_CHANGES_LOST')}
        confirmLabel={t('USER.SIGN_OUT')}
        cancelLabel={t('USER.STAY_SIGNED_IN')}
        onConfirm={signOut}
        onCancel={() => setWaiting(undefined)}
      />
    </DispatchProvider>
  )
}
