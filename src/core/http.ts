interface HttpRequest {
  url: string
  params?: Record<string, string | number | boolean>
  headers?: Record<string, string>
  /** How a successful answer is read; "JSON" when absent. */
  responseType?: 'JSON' | 'blob'
  /** A record or a list is sent as JSON. */
  body?: FormData | object
  contentType?: string
  signal?: AbortSignal
  cache?: RequestCache
}

// biome-ignore lint/suspicious/noExplicitAny: the server's answers are not typed
type Answer = any
interface HttpResponse<T = Answer> {
  status: number
  data: T
}

/** An answer outside 200 to 299. A request without any answer fails with the browser's own error, which has no status. */
export class HttpError extends Error implements HttpResponse<string> {
  constructor(
    readonly status: number,
    /** The answer's body. */
    readonly data: string,
  ) {
    super(`The server answered with status ${status}.`)
    this.name = 'HttpError'
  }
}

/** Sends a request and reads its answer; never shows anything. */
export class HttpClient {
  constructor(
    private readonly defaultHeaders: Record<string, string> = {},
    /** Which addresses may see the default headers. */
    private readonly isTrusted: (url: string) => boolean = () => true,
    /** Gives another token for one that has run out: only then a request is sent again. */
    private readonly renewToken: (refused: string) => Promise<string | undefined> = async () => undefined,
  ) {}

  get = <T = Answer>(request: HttpRequest) => this.send<T>('GET', request)
  post = <T = Answer>(request: HttpRequest) => this.send<T>('POST', request)
  put = <T = Answer>(request: HttpRequest) => this.send<T>('PUT', request)

  private async send<T>(method: string, request: HttpRequest): Promise<HttpResponse<T>> {
    const { params, body, contentType, signal, cache, responseType = 'JSON' } = request
    const url = params ? `${request.url}?${new URLSearchParams(params as Record<string, string>)}` : request.url
    const headers = new Headers(this.isTrusted(url) ? this.defaultHeaders : {})
    for (const [name, value] of Object.entries(request.headers ?? {})) headers.set(name, value)
    if (contentType) headers.set('Content-Type', contentType)

    const options = {
      method,
      headers,
      signal,
      cache,
      body: body instanceof FormData || !body ? body : JSON.stringify(body),
    }
    let response = await fetch(url, options)
    const refused = response.status === 401 && /^bearer (.+)/i.exec(headers.get('Authorization') ?? '')?.[1]
    const renewed = refused && (await this.renewToken(refused))
    if (renewed) {
      headers.set('Authorization', `bearer ${renewed}`)
      response = await fetch(url, options)
    }
    if (!response.ok) throw new HttpError(response.status, await response.text())
    // A connection that breaks in the middle of the body fails like one that never answered.
    const data = responseType === 'blob' ? await response.blob() : parse(await response.text())
    return { status: response.status, data: data as T }
  }
}

/** Without a user: every request brings the headers that it needs. */
export const httpClient = new HttpClient()

/** Whether an address may get the user's token: only the signed-in server and the page's own origin may. */
export const isOwnServer = (url: string, baseUrl: string) =>
  URL.canParse(url, location.href) && [location.origin, originOf(baseUrl)].includes(originOf(url))

const originOf = (url: string) => new URL(url, location.href).origin

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (error) {
    console.error('HTTP CLIENT SERIALIZATION ERROR: ', error)
    return {}
  }
}
