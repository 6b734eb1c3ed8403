// Shows every control in all its states, for development: /src/ui/specimen/ of the development server.
import { createRoot } from 'react-dom/client'
import { createBrowserRouter, RouterProvider } from 'react-router'
import { preferredLanguage, setLanguage } from '../../i18n/texts.ts'
import { DialogsProvider } from '../layers/dialogs.tsx'
import { LayerNavigation } from '../layers/layers.tsx'
import { Snackbars } from '../layers/Snackbars.tsx'
import { AppThemeProvider } from '../look/AppThemeProvider.tsx'
import { ThemeModeProvider } from '../look/theme.tsx'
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
