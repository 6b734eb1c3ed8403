import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'
import { cachingOf } from '../sandbox/plugin.ts'
import { Sandbox } from '../sandbox/sandbox.ts'
import type { SeedOptions } from '../sandbox/seed/kit.ts'
import { localBuild } from '../tools/localBuild.mjs'

/** The build that the tests use. */
export const built = join(import.meta.dirname, '..', localBuild)
const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.woff2': 'font/woff2',
}

/** Serves the built page with its own sandbox on a free port, so that tests do not affect each other. */
export async function startServer(options?: SeedOptions, port = 0) {
  const sandbox = new Sandbox(options)
  const server = createServer((request, response) => {
    void sandbox.handle(
      request,
      response,
      () => void sendFile(new URL(request.url ?? '/', 'http://x').pathname, response),
    )
  })
  sandbox.attach(server)
  await new Promise<void>((resolve) => {
    server.once('error', () => server.listen(0)).listen(port, resolve)
  })
  return {
    sandbox,
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () => {
      sandbox.controls.dropSockets()
      server.closeAllConnections()
      server.close()
    },
  }
}

/** For programs that must be told their port. */
export async function freePort() {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  server.close()
  return port
}

/** The files that were requested before. A page loads more than a hundred of them. */
const files = new Map<string, Buffer | undefined>()

async function sendFile(path: string, response: ServerResponse) {
  const isFile = !!extname(path)
  const file = join(built, isFile ? path : 'index.html')
  if (!files.has(file)) files.set(file, await readFile(file).catch(() => undefined))
  const found = files.get(file)
  // Sets the configuration as an installer does.
  const body = isFile ? found : found?.toString().replace('"configuration": ""', '"configuration": "development"')
  response.writeHead(body ? 200 : 404, {
    'content-type': types[extname(file)] ?? 'application/octet-stream',
    'cache-control': body ? cachingOf(path) : 'no-cache',
  })
  response.end(body)
}
