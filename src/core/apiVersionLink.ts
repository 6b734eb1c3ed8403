import { ApolloLink } from '@apollo/client'
import { map } from 'rxjs'

let hasComplained = false

/** Reads the server's version from every response. An unreadable version does not fail the response. */
export const createApiVersionLink = ({ onVersion }: { onVersion: (version: string) => void }) =>
  new ApolloLink((operation, forward) =>
    forward(operation).pipe(
      map((result) => {
        const { response } = operation.getContext() as { response?: Response }
        const version = response?.headers.get('x-tarnwell-api-version')
        try {
          if (version) onVersion(version)
          else complain("Can't read api version in the response headers")
        } catch (error) {
          complain((error as Error).message)
        }
        return result
      }),
    ),
  )

/** Logs only the first problem: every further response would repeat it. */
function complain(problem: string) {
  if (!hasComplained) console.error(problem)
  hasComplained = true
}
