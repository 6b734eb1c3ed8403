// The sandbox server: a small replacement for a customer's business-management server that keeps its data in memory.
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import { type DocumentNode, execute, GraphQLError, type GraphQLSchema, Kind, parse, subscribe, validate } from 'graphql'
import { useServer as serveSockets } from 'graphql-ws/use/ws'
import { WebSocketServer } from 'ws'
import type { Context } from './context.ts'
import { type Fault, Faults } from './faults.ts'
import { Files } from './files.ts'
import { keepListed } from './inboundInvoices.ts'
import { ownFields } from './own/index.ts'
import { Locks } from './own/locks.ts'
import { rest } from './rest.ts'
import { buildSchema } from './schema.ts'
import { seed } from './seed/index.ts'
import type { SeedOptions } from './seed/kit.ts'
import { lockedCustomer } from './seed/partners.ts'
import { Sessions } from './sessions.ts'
import { Store } from './store.ts'

type Operation = { query: string; variables?: Record<string, unknown>; operationName?: string }

const API_VERSION = '5.1.299.0'

let schema: GraphQLSchema | undefined
const documents = new Map<string, DocumentNode | readonly GraphQLError[]>()

export class Sandbox {
  readonly schema = (schema ??= buildSchema(ownFields))
  readonly faults = new Faults()
  readonly files = new Files()
  locks: Locks
  /** The response of the update check: 0 means up to date, 2 too old. */
  softwareStatus = 0
  apiVersion = API_VERSION
  private stores = new Map<number, Store>()
  private numbers = 1_000_000
  private sockets = new WebSocketServer({ noServer: true })
  sessions: Sessions

  constructor(private options: SeedOptions = {}) {
    this.sessions = this.newSessions()
    this.locks = this.newLocks()
    serveSockets<Record<string, string>, { context?: Context }>(
      {
        // Passed explicitly, because a second copy of the graphql module (from a bundler) would refuse this schema.
        execute,
        parse,
        subscribe,
        validate,
        schema: this.schema,
        onConnect: ({ connectionParams }) =>
          !!this.contextOf(connectionParams?.authorization, connectionParams?.['x-tarnwell-mandant']),
        context: ({ connectionParams }) =>
          this.contextOf(connectionParams?.authorization, connectionParams?.['x-tarnwell-mandant'])!,
      },
      this.sockets,
    )
  }

  private newLocks() {
    const locks = new Locks()
    const user = this.store(1).get('user', 2)!
    locks.set(
      { tenant: 1, objType: 'KUNDE', objPrimaryKey: String(lockedCustomer), application: 'other tab', user },
      1e9,
    )
    return locks
  }
  private newSessions = () => new Sessions(this.store(1), () => this.store(1).all('tenant'))

  /** The records of a tenant. The seed data is created at the first access. */
  store(tenant: number): Store {
    let store = this.stores.get(tenant)
    if (!store) {
      store = new Store()
      this.stores.set(tenant, store)
      seed(store, tenant, this.files, this.options)
      keepListed(store)
    }
    return store
  }
  nextNumber = () => ++this.numbers

  contextOf(authorization: string | null | undefined, mandant: unknown): Context | null {
    const user = this.sessions.userOf(authorization)
    const tenant = Number(mandant) || 1
    return user && { sandbox: this, tenant, store: this.store(tenant), user }
  }

  /** The controls for tests, in this process or as POST /sandbox/<name> with the arguments as a JSON array. */
  readonly controls = {
    fault: (fault: Fault) => this.faults.add(fault),
    clearFaults: () => this.faults.clear(),
    expireTokens: () => this.sessions.expireTokens(),
    endSessions: () => this.sessions.endSessions(),
    dropSockets: () => this.sockets.clients.forEach((socket) => socket.terminate()),
    lock: (objType: string, key: string, userCode = 2, tenant = 1) => {
      const user = this.store(1).get('user', userCode)!
      this.locks.take({ tenant, objType, objPrimaryKey: String(key), application: 'other tab', user }, 3600)
      this.store(tenant).emit({ entity: 'objectLock', type: 'ITEM_INSERTED', key, row: { objType }, by: userCode })
    },
    unlock: (objType: string, key: string, tenant = 1) => {
      this.locks.remove(tenant, objType, String(key), 'other tab')
      this.store(tenant).emit({ entity: 'objectLock', type: 'ITEM_DELETED', key, row: { objType } })
    },
    put: (entity: string, values: Record<string, unknown>, tenant = 1) =>
      this.store(tenant).put(entity, values, { by: 2 }),
    remove: (entity: string, key: number | string, tenant = 1) => void this.store(tenant).remove(entity, key, 2),
    apiVersion: (version: string) => void (this.apiVersion = version),
    softwareStatus: (status: number) => void (this.softwareStatus = status),
    reset: () => {
      this.faults.clear()
      this.stores.clear()
      this.locks = this.newLocks()
      this.softwareStatus = 0
      this.apiVersion = API_VERSION
      this.sessions = this.newSessions()
    },
  }

  private async run({ query, variables, operationName }: Operation, context: Context) {
    let document = documents.get(query)
    if (!document) {
      try {
        document = parse(query)
        const errors = validate(this.schema, document)
        if (errors.length) document = errors
      } catch (error) {
        document = [error as GraphQLError]
      }
      documents.set(query, document)
    }
    if (!('kind' in document)) return { errors: document }
    const fault = this.faults.strike(namesOf(document))
    if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
    if (fault?.status) return { status: fault.status }
    if (fault?.code)
      return {
        data: null,
        errors: [
          new GraphQLError(fault.code, {
            extensions: { code: fault.code, data: { info: { Property: fault.property } } },
          }),
        ],
      }
    const answer = execute({
      schema: this.schema,
      document,
      variableValues: variables,
      operationName,
      contextValue: context,
    })
    if (!fault?.lost) return answer
    await answer
    return { status: 504 }
  }

  /** Answers one HTTP request. The whole server is a single function with web standard types. */
  fetch = async (request: Request): Promise<Response> => {
    const { pathname, searchParams } = new URL(request.url)
    const headers = {
      'access-control-allow-origin': request.headers.get('origin') ?? '*',
      'access-control-allow-headers': request.headers.get('access-control-request-headers') ?? '*',
      'access-control-allow-methods': 'GET, POST, PUT',
      'access-control-expose-headers': 'x-tarnwell-api-version',
      'x-tarnwell-api-version': this.apiVersion,
    }
    // GraphQL clients treat this type differently: they do not report the HTTP status of an error.
    const type = /application\/graphql-response\+json/.exec(request.headers.get('accept') ?? '')?.[0]
    const json = (body: unknown, status = 200) =>
      Response.json(body, { status, headers: { ...headers, ...(type && { 'content-type': type }) } })
    if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers })

    const control = /^\/sandbox\/(\w+)$/.exec(pathname)?.[1] as keyof typeof this.controls | undefined
    if (control) {
      const act = this.controls[control] as ((...args: unknown[]) => unknown) | undefined
      return act
        ? json(act(...((await request.json().catch(() => [])) as unknown[])) ?? null)
        : json(Object.keys(this.controls), 404)
    }
    const context = this.contextOf(
      request.headers.get('authorization') ?? `bearer ${searchParams.get('auth')}`,
      request.headers.get('x-tarnwell-mandant') ?? request.headers.get('mandantenCode'),
    )
    if (pathname !== '/graphql') {
      const fault = this.faults.strike([pathname])
      if (fault?.delay) await new Promise((resolve) => setTimeout(resolve, fault.delay))
      if (fault?.status) return json({ message: 'Störung' }, fault.status)
      const answer = await rest(this, request, context, headers)
      return fault?.lost ? json({ message: 'Störung' }, 504) : answer
    }
    if (!context) return json({ errors: [{ message: 'Unauthorized' }] }, 401)
    const body = (await request.json()) as Operation | Operation[]
    const results = await Promise.all([body].flat().map((operation) => this.run(operation, context)))
    const status = results.map((result) => ('status' in result ? result.status : undefined)).find(Boolean)
    return status
      ? json({ errors: [{ message: 'Störung' }] }, status)
      : json(Array.isArray(body) ? results : results[0])
  }

  /** A middleware for Node's HTTP servers. Passes on requests that are not for the sandbox. */
  handle = async (incoming: IncomingMessage, outgoing: ServerResponse, next?: () => void) => {
    const url = new URL(incoming.url ?? '/', `http://${incoming.headers.host}`)
    if (next && !/^\/(graphql$|api\/|sandbox\/)/.test(url.pathname)) return next()
    this.files.origin ||= url.origin
    const body = ['GET', 'HEAD', 'OPTIONS'].includes(incoming.method ?? '')
      ? undefined
      : (Readable.toWeb(incoming) as ReadableStream)
    const request = new Request(url, {
      method: incoming.method,
      headers: incoming.headers as HeadersInit,
      body,
      duplex: 'half',
    } as RequestInit)
    const answer = await this.fetch(request).catch((error: Error) => {
      console.error('[sandbox]', url.pathname, error)
      return Response.json({ message: error.message }, { status: 500 })
    })
    outgoing.writeHead(answer.status, Object.fromEntries(answer.headers))
    outgoing.end(Buffer.from(await answer.arrayBuffer()))
  }

  /** Accepts the WebSocket connections to /graphql. */
  attach(server: Pick<Server, 'on'>) {
    server.on('upgrade', (request, socket, head) => {
      if (request.url === '/graphql')
        this.sockets.handleUpgrade(request, socket, head, (ws) => this.sockets.emit('connection', ws, request))
    })
  }

  async listen(port = 0): Promise<{ origin: string; close: () => Promise<void> }> {
    const server = createServer((request, response) => void this.handle(request, response))
    this.attach(server)
    await new Promise<void>((resolve) => server.listen(port, resolve))
    return {
      origin: `http://localhost:${(server.address() as AddressInfo).port}`,
      close: () =>
        new Promise((resolve) => {
          this.controls.dropSockets()
          server.closeAllConnections()
          server.close(() => resolve())
        }),
    }
  }
}

const namesOf = (document: DocumentNode) =>
  document.definitions.flatMap((definition) =>
    definition.kind === Kind.OPERATION_DEFINITION
      ? [
          definition.name?.value ?? '',
          ...definition.selectionSet.selections.flatMap((field) =>
            field.kind === Kind.FIELD ? [field.name.value] : [],
          ),
        ]
      : [],
  )
