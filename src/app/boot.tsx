import { ApolloProvider } from '@apollo/client/react'
import { createRoot, type Root } from 'react-dom/client'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { createActionStore, DispatchProvider } from '../core/actions.ts'
import { DatabaseProvider, ensureUserMetaDoc, type LocalDatabase, openDatabase } from '../core/database.ts'
import { startErrorReporting } from '../core/errorReporting.ts'
import { createApiClient } from '../data/apiClient.tsx'
import { preferredLanguage, setLanguage, t } from '../i18n/texts.ts'
import { AppRoot } from './AppRoot.tsx'
import { Nest } from './Nest.tsx'
import { bootProviders } from './providers.tsx'
import { FailureScreen } from './version/FailureScreen.tsx'

export async function bootApplication() {
  await setLanguage(preferredLanguage())
  startErrorReporting()
  const root = createRoot(document.getElementById('root')!)
  try {
    const db = await openDatabase()
    await ensureUserMetaDoc(db)
    renderApplication(root, db)
  } catch (error) {
    console.error('The local database cannot be opened.', error)
    root.render(<FailureScreen title={t('APP_CRASH_NO_STORAGE')} />)
  }
}

function renderApplication(root: Root, db: LocalDatabase) {
  const store = createActionStore()
  // One route for everything: the screens match their paths themselves, and a step back can still be held.
  const router = createBrowserRouter([
    {
      path: '*',
      element: (
        <Nest providers={bootProviders}>
          <AppRoot />
        </Nest>
      ),
      errorElement: <FailureScreen title={t('APP_CRASH_ALERT')} />,
    },
  ])
  root.render(
    <ApolloProvider client={createApiClient()}>
      <DatabaseProvider value={db}>
        <DispatchProvider value={store.dispatch}>
          <RouterProvider router={router} />
        </DispatchProvider>
      </DatabaseProvider>
    </ApolloProvider>,
  )
}
