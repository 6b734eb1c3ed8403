import { loadOtherTexts } from './texts.ts'

// The built page imports this before every screen that its first load does not hold (`tools/firstLoad.ts`).
// A script that has failed once is not run again, so whoever shows the screen tries again (`ui/lazy.tsx`).
await loadOtherTexts().catch(() => {})
