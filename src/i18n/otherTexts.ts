import { loadOtherTexts } from './texts.ts'

// The built page imports this before every screen that its first load does not hold (`tools/firstLoad.ts`).
await loadOtherTexts()
