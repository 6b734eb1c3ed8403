interface HttpRequest {
  url: string
  params?: Record<string, string | number | boolean>
  headers?: Record<string, string>
  /** How a successful response is parsed; the default is "JSON". */
  responseType?: 'JSON' | 'blob'
  /** An object or an array is sent as JSON. */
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

/**
 * A response with a status outside 200 to 299. Without a response, the request fails with the browser's own error,
 * which has no status.
 */
export class HttpError extends Error implements HttpResponse<string> {
  constructor(
    readonly status: number,
    /** The body of the response. */
    readonly data: string,
  ) {
    super(`The server answered with status ${status}.`)
    this.name = 'HttpError'
  }
}

/** Sends requests and parses the responses. Shows no messages. */
export class HttpClient {
  constructor(
    private readonly defaultHeaders: Record<string, string> = {},
    /** Which addresses may receive the default headers. */
    private readonly isTrusted: (url: string) => boolean = () => true,
    /** Returns a new token for an expired one. Only then the request is repeated. */
    private readonly renewToken: (refused: string) => Promise<string | undefined> = async () => undefined,
  ) {}

  get = <T = Answer>(request: HttpRequest) => this.send<T>('GET', request)
  post = <T = Answer>(request: HttpRequest) => this.send<T>('POST', request)
  put = <T = Answer>(request: HttpRequest) => this.send<T>('PUT', request)

  private async send<T>(method: string, request: HttpRequest): Promise<HttpResponse<T>> {
    const { params, body, contentType, signal, cache, responseType = 'JSON' } = request
    const url = addressOf(request.url, params)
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
      // Some endpoints read the token from the address.
      const isInAddress = params?.auth === refused
      response = await fetch(isInAddress ? addressOf(request.url, { ...params, auth: renewed }) : url, options)
    }
    if (!response.ok) throw new HttpError(response.status, await response.text())
    // Reading the body can fail, too, when the connection breaks. The error is then the same as without a response.
    const data = responseType === 'blob' ? await response.blob() : parse(await response.text())
    return { status: response.status, data: data as T }
  }
}

const addressOf = (url: string, params: HttpRequest['params']) =>
  params ? `${url}?${new URLSearchParams(params as Record<string, string>)}` : url

/** A client without a user. Each request passes the headers that it needs. */
export const httpClient = new HttpClient()

/** Whether an address may receive the user's token: only the signed-in server and the page's own origin. */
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
