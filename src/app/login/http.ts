// Until core/http.ts lands.
const send =
  (method: string) =>
  async ({
    url,
    params,
    headers,
    contentType,
    body,
  }: {
    url: string
    params?: Record<string, string>
    headers?: Record<string, string>
    contentType?: string
    body?: unknown
  }) => {
    const answer = await fetch(params ? `${url}?${new URLSearchParams(params)}` : url, {
      method,
      headers: { ...headers, ...(contentType && { 'Content-Type': contentType }) },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    if (!answer.ok) throw { status: answer.status, data: await answer.text() }
    return { status: answer.status, data: (await answer.json()) as unknown }
  }
export const httpClient = { get: send('GET'), post: send('POST') }
