// Installs the named programs that are missing: `node tools/programs.mjs chromium nginx webkit`.
import { findChromium, installChromium } from './chromium.mjs'
import { findNginx, installNginx } from './nginx.mjs'
import { hasWebKit, installWebKit } from './webkit.mjs'

const programs = {
  chromium: () => findChromium() || installChromium(),
  nginx: () => findNginx() || installNginx(),
  webkit: () => hasWebKit() || installWebKit(),
}
// One after the other, because Debian's installer allows only one at a time.
for (const name of process.argv.slice(2)) programs[name]()
