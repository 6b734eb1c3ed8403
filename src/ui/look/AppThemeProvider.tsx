import { createTheme, StyledEngineProvider, ThemeProvider } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { BREAKPOINTS } from '../../lib/dom.ts'

declare module '@mui/material/styles' {
  interface BreakpointOverrides {
    xxl: true
  }
  interface CssThemeVariables {
    enabled: true
  }
}

/**
 * The theme of the kit's components. All colours are CSS variables, so the attribute data-theme switches them, too, and
 * a part of the page with data-theme="light" stays light.
 */
export function AppThemeProvider({ children }: { children: ReactNode }) {
  return (
    <StyledEngineProvider enableCssLayer>
      <ThemeProvider theme={theme} colorSchemeNode={null} storageManager={null}>
        {children}
      </ThemeProvider>
    </StyledEngineProvider>
  )
}

const colour = (main: string, dark = main, contrastText = '#fff') => ({ main, light: main, dark, contrastText })

const theme = createTheme({
  cssVariables: { nativeColor: true, rootSelector: '[data-theme]' },
  palette: {
    primary: colour('var(--action)', 'var(--action-hover)'),
    secondary: colour('var(--ink-faint)'),
    success: colour('var(--success)'),
    warning: colour('#eec764', '#eec764', '#232735'),
    error: colour('var(--error)'),
    info: colour('var(--link)'),
    text: { primary: 'var(--ink)', secondary: 'var(--ink-quiet)', disabled: 'var(--ink-faint)' },
    // Written so that the kit can parse it. It would throw internally for a plain variable, and browsers read the whole
    // script again for each error.
    background: { paper: 'rgb(from var(--surface) r g b)', default: 'var(--surface-form)' },
    divider: 'var(--rule)',
    action: {
      active: 'var(--ink)',
      hover: 'var(--surface-hover)',
      selected: 'var(--surface-chosen)',
      disabled: 'var(--ink-faint)',
    },
  },
  spacing: 7,
  breakpoints: { values: BREAKPOINTS },
  shape: { borderRadius: 4 },
  // Drawers and dialogs have the same z-index, so the newest one is on top.
  zIndex: { drawer: 1300, modal: 1300 },
  typography: {
    fontFamily: 'Roboto, sans-serif',
    fontSize: 14,
    htmlFontSize: 14,
    body1: { fontSize: '1rem', lineHeight: 1.5, letterSpacing: 0 },
    body2: { fontSize: '1rem', lineHeight: 1.5, letterSpacing: 0 },
    caption: { fontSize: '.85rem', lineHeight: 1.33, letterSpacing: 0 },
    h3: { fontWeight: 500, fontSize: '1.375rem', lineHeight: '2rem' },
    h4: { fontWeight: 700, fontSize: '1rem', lineHeight: '1.5rem' },
    h5: { fontWeight: 500, fontSize: '1rem', lineHeight: 1.5 },
    button: { fontSize: '1rem', lineHeight: 1.5, fontWeight: 400, textTransform: 'none', letterSpacing: 0 },
  },
  components: {
    MuiUseMediaQuery: { defaultProps: { noSsr: true } },
    MuiButtonBase: { defaultProps: { disableRipple: true } },
    MuiPaper: { styleOverrides: { root: { backgroundImage: 'none' } } },
    // Above messages, which would cover the entries. Nothing opens over a menu.
    MuiMenu: { styleOverrides: { root: { zIndex: 1500 } } },
    MuiPopover: {
      styleOverrides: { paper: { borderRadius: '.5rem', boxShadow: 'var(--floating)' } },
    },
    MuiBackdrop: {
      styleOverrides: { root: { '&:not(.MuiBackdrop-invisible)': { backgroundColor: 'var(--backdrop)' } } },
    },
    MuiMenuItem: {
      styleOverrides: {
        root: {
          padding: '.75rem 1rem',
          gap: '.75rem',
          lineHeight: '1.5rem',
          '& .MuiListItemIcon-root': { minWidth: 0 },
        },
      },
    },
    MuiListItemIcon: { styleOverrides: { root: { minWidth: 'auto', color: 'var(--ink-faint)' } } },
    MuiListItemAvatar: { styleOverrides: { root: { minWidth: 30 } } },
    MuiToggleButton: { styleOverrides: { root: { color: 'var(--ink)', borderColor: 'var(--rule)' } } },
  },
})
