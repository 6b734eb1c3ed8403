// Finds or installs the web server for the test of an installation.
import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { isDebianRoot, run } from './chromium.mjs'

const unpacked = join(import.meta.dirname, '..', 'node_modules', '.nginx')

/**
 * The program and its list of file types; undefined without nginx.
 *
 * @returns {{ program: string; types: string } | undefined}
 */
export function findNginx() {
  return ['/', unpacked]
    .map((root) => ({ program: join(root, 'usr/sbin/nginx'), types: join(root, 'etc/nginx/mime.types') }))
    .find(({ program, types }) => existsSync(program) && existsSync(types))
}

/** Only unpacks Debian's package: installing it would start a web server on port 80. */
export function installNginx() {
  if (isDebianRoot) {
    console.log('Unpacking nginx …')
    mkdirSync(unpacked, { recursive: true })
    const libraries = "$(apt-cache depends nginx | sed -nE 's/.*Depends: (lib.*|zlib.*)/\\1/p')"
    run(
      `cd '${unpacked}' && apt-get update -qq && apt-get install -yqq ${libraries} && apt-get download -qq -o APT::Sandbox::User=root nginx nginx-common && for package in *.deb; do dpkg -x $package .; done`,
    )
  }
  if (!findNginx()) console.log('The test of an installation is skipped: it needs nginx.')
}
