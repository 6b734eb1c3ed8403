import { createRoot } from 'react-dom/client'
import { preferredLanguage, setLanguage, t } from '../i18n/texts.ts'

await setLanguage(preferredLanguage())
createRoot(document.getElementById('root')!).render(<h1>{t('LOGIN.LOGIN')}</h1>)
