// Every control in all its states, to be looked at while one works on it: /src/ui/specimen/ of the development server.
import { createRoot } from 'react-dom/client'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { preferredLanguage, setLanguage } from '../../i18n/texts.ts'
import { AppThemeProvider } from '../AppThemeProvider.tsx'
import { DialogsProvider } from '../dialogs.tsx'
import { LayerNavigation } from '../layers.tsx'
import { Snackbars } from '../Snackbars.tsx'
import { ThemeModeProvider } from '../theme.tsx'
import { Specimen } from './Specimen.tsx'

await setLanguage(preferredLanguage())
const page = (
  <ThemeModeProvider>
    <AppThemeProvider>
      <DialogsProvider>
        <LayerNavigation />
        <Specimen />
        <Snackbars />
      </DialogsProvider>
    </AppThemeProvider>
  </ThemeModeProvider>
)
createRoot(document.getElementById('root')!).render(
  <RouterProvider router={createBrowserRouter([{ path: '*', element: page }])} />,
)
