import { type HttpClient, HttpError } from '../core/http.ts'

/** The delays before a failed upload is repeated, in ms. */
const RETRIES = [1000, 4000]

/**
 * Uploads a file and returns the answer. Repeats it if the connection breaks: a photo from the camera or a pasted
 * picture exists only here.
 */
export async function upload<T>(
  client: HttpClient,
  request: Parameters<HttpClient['post']>[0],
  retries = RETRIES,
): Promise<T> {
  try {
    return (await client.post<T>(request)).data
  } catch (error) {
    const [delay, ...others] = retries
    const isRefused = error instanceof HttpError && ![502, 503, 504].includes(error.status)
    if (isRefused || !delay) throw error
    await new Promise((resolve) => setTimeout(resolve, delay))
    return upload(client, request, others)
  }
}

/**
 * Repeats a failed upload when the network is back. Only for the files of an open form: a mail about a document must not
 * open minutes after the click.
 */
export async function onceOnline<T>(send: () => Promise<T>): Promise<T> {
  try {
    return await send()
  } catch (error) {
    if (navigator.onLine) throw error
    await new Promise((resolve) => window.addEventListener('online', resolve, { once: true }))
    return onceOnline(send)
  }
}
