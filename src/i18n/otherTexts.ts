import { loadOtherTexts } from './texts.ts'

// The built page imports this module before every screen that is not part of the first load (`tools/firstLoad.ts`).
// Browsers do not run a failed module again, so it never fails; `ui/waiting/lazy.tsx` calls `completeTexts` to retry.
await loadOtherTexts().catch(() => {})
