// Runs a command of the project. First installs the packages of package-lock.json that are missing in node_modules.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { localBuild } from './localBuild.mjs'

const { engines } = JSON.parse(readFileSync(new URL('../package.json', import.meta.url), 'utf8'))
const [major, minor] = process.versions.node.split('.').map(Number)
const isSupported = engines.node.split(' || ').some((range) => {
  const [first, least] = range.match(/\d+/g).map(Number)
  return major === first ? minor >= least : major > first && range.startsWith('>=')
})
if (!isSupported) {
  console.error(`tarnwell needs Node ${engines.node}, this is ${process.versions.node}.`)
  process.exit(1)
}

const root = join(import.meta.dirname, '..')
const bin = join(root, 'node_modules', '.bin')
const env = { ...process.env, PATH: bin + delimiter + process.env.PATH }

function run(command, extra = {}) {
  const { status } = spawnSync(command, { cwd: root, env: { ...env, ...extra }, shell: true, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

/** Runs commands in parallel and prints the output of each when it has finished. */
async function runTogether(commands, extra = {}) {
  const codes = commands.map(
    (command) =>
      new Promise((resolve) => {
        const child = spawn(command, { cwd: root, env: { ...env, ...extra }, shell: true })
        const said = []
        for (const stream of [child.stdout, child.stderr]) stream.on('data', (words) => said.push(words))
        child.on('close', (code) => {
          process.stdout.write(Buffer.concat(said))
          resolve(code)
        })
      }),
  )
  if ((await Promise.all(codes)).some((code) => code !== 0)) process.exit(1)
}

function install() {
  const read = (file) => (existsSync(join(root, file)) ? JSON.parse(readFileSync(join(root, file), 'utf8')) : {})
  const wanted = Object.entries(read('package-lock.json').packages ?? {}).filter(
    ([path, entry]) => path && !entry.optional,
  )
  const present = read('node_modules/.package-lock.json').packages ?? {}
  if (wanted.every(([path, { version }]) => present[path]?.version === version)) return
  console.log('Installing the packages …')
  run('npm ci --no-audit --no-fund --loglevel=error')
}

// Local builds use the development configuration and their own folder. "build" leaves the configuration to the
// installer.
const publish = (folder) => `node tools/publish.mjs ${folder}`
const development = { CONFIGURATION: 'development' }
const [command, ...words] = process.argv.slice(2)
const rest = words.join(' ')
const commands = {
  start: () => run(`vite build --logLevel warn && vite preview --host localhost ${rest}`, development),
  dev: () => run(`vite ${rest}`),
  build: () => run(`tsc && vite build --outDir dist --sourcemap hidden && ${publish('dist')}`),
  test: async () => {
    const build = `vite build --logLevel warn && ${publish(localBuild)}`
    if (rest) {
      run(build, development)
      return run(`playwright test ${rest}`)
    }
    const checks = ['biome ci --error-on-warnings .', 'oxlint --type-aware', 'tsc', 'vitest run']
    const programs = 'node tools/programs.mjs chromium nginx webkit'
    await runTogether([...checks, programs, build], development)
    // Each worker runs a browser and a server and uses two cores. More workers would only slow down each test.
    run('playwright test --workers=60%')
  },
  bench: () => {
    run('node tools/programs.mjs chromium')
    run(
      `vite build --logLevel warn --outDir node_modules/.bench && node tools/bench.mjs node_modules/.bench ${rest}`,
      development,
    )
  },
}
if (!Object.hasOwn(commands, command ?? '')) {
  console.error(`Unknown command. Use one of: ${Object.keys(commands).join(', ')}`)
  process.exit(1)
}
install()
await commands[command]()
