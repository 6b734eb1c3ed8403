import { createRoot } from 'react-dom/client'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { createActionStore, DispatchProvider } from '../core/actions.ts'
import { DatabaseProvider, ensureUserMetaDoc, type LocalDatabase, openDatabase } from '../core/database.ts'
import { preferredLanguage, setLanguage } from '../i18n/texts.ts'
import { AppRoot } from './AppRoot.tsx'
import { Nest } from './Nest.tsx'
import { bootProviders } from './providers.tsx'

export async function bootApplication() {
  await setLanguage(preferredLanguage())
  const db = await openDatabase()
  await ensureUserMetaDoc(db)
  renderApplication(db)
}

function renderApplication(db: LocalDatabase) {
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
    },
  ])
  createRoot(document.getElementById('root')!).render(
    <DatabaseProvider value={db}>
      <DispatchProvider value={store.dispatch}>
        <RouterProvider router={router} />
      </DispatchProvider>
    </DatabaseProvider>,
  )
}
