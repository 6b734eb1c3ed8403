import { type ReactNode, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { createActionStore, DispatchProvider, type UserAction, UserActionType } from '../core/actions.ts'
import { useDatabase } from '../core/database.ts'
import { startSessionEpics } from '../core/sessionEpics.ts'
import { useT } from '../i18n/texts.ts'
import { answerOtherTabs, hasUnsavedWordsInAnyTab } from '../ui/stack/leaving.ts'
import { UnsavedChangesDialog } from '../ui/stack/UnsavedChangesDialog.tsx'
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
  useEffect(answerOtherTabs, [])

  const dispatchCarefully = useMemo(() => {
    const signOut = async (action: UserAction) =>
      (await hasUnsavedWordsInAnyTab()) ? setWaiting(action) : dispatch(action)
    return (action: UserAction) => (action.type === UserActionType.LOGOUT ? void signOut(action) : dispatch(action))
  }, [dispatch])
  const answer = (discard: boolean) => {
    setWaiting(undefined)
    if (discard) dispatch(waiting!)
  }
  return (
    <DispatchProvider value={dispatchCarefully}>
      {children}
      <UnsavedChangesDialog
        open={!!waiting}
        reason={t('ALERTS.UNSAVED_CHANGES_SIGN_OUT')}
        onAnswer={answer}
        className={css.question}
      />
    </DispatchProvider>
  )
}
