// Installs the named programs that are missing: `node tools/programs.mjs chromium nginx`.
import { findChromium, installChromium } from './chromium.mjs'
import { findNginx, installNginx } from './nginx.mjs'

const programs = {
  chromium: () => findChromium() || installChromium(),
  nginx: () => findNginx() || installNginx(),
}
// One after the other, because Debian's installer allows only one at a time.
for (const name of process.argv.slice(2)) programs[name]()
