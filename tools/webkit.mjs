// Finds or installs WebKit, the engine of Safari, for its test.
import { existsSync } from 'node:fs'
import { isDebianRoot, run } from './chromium.mjs'

export const hasWebKit = () => ['WebKitWebDriver', 'xvfb-run'].every((name) => existsSync(`/usr/bin/${name}`))

export function installWebKit() {
  if (isDebianRoot) {
    console.log('Installing WebKit …')
    run('apt-get update -qq && apt-get install -yqq --no-install-recommends webkit2gtk-driver xvfb xauth')
  }
  if (!hasWebKit()) console.log('The test in WebKit, the engine of Safari, is skipped: it needs webkit2gtk-driver.')
}
