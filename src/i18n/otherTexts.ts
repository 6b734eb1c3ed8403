import { needOtherTexts } from './texts.ts'

// The built page imports this module with every screen that is not part of the first load (`tools/firstLoad.ts`).
// `ui/waiting/lazy.tsx` loads the texts before it shows the screen. This module cannot wait for them itself: during an
// `await` at the top of a module, Safari runs other scripts before the ones that they import (WebKit bug 242740).
needOtherTexts()
