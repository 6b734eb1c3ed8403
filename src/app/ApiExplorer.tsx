import 'graphiql/style.css'
import { GraphiQL } from 'graphiql'
import { DateTime } from 'luxon'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import css from './ApiExplorer.module.css'

const EXAMPLE = `query GetCurrentUser($filter: String) {
  getBenutzer(filter: $filter) {
    data {
      code
      anzeigename
    }
  }
}
`

/**
 * Lets developers send queries to the server as the signed-in user. The explorer stores what they type, so it must
 * never receive the token.
 */
export function ApiExplorer() {
  const user = useUser()
  const { activeTenant } = useTenant()
  if (!user) return null
  const { baseUrl, token, benutzerCode } = user
  const send = async (request: unknown) => {
    const answer = await fetch(`${baseUrl}/graphql`, {
      method: 'POST',
      headers: {
        'content-type': 'application/json',
        authorization: `Bearer ${token}`,
        'x-tarnwell-mandant': String(activeTenant),
        'x-tarnwell-timezone': DateTime.now().toFormat('ZZ'),
        'x-tarnwell-apiurl': baseUrl,
      },
      body: JSON.stringify(request),
    })
    return answer.json()
  }
  return (
    <div className={css.explorer}>
      <GraphiQL
        fetcher={send}
        isHeadersEditorEnabled={false}
        defaultQuery={EXAMPLE}
        variables={JSON.stringify({ filter: JSON.stringify([{ code: { $eq: benutzerCode } }]) }, null, 2)}
      />
    </div>
  )
}
