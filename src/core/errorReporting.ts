import { deployment } from './deployment.ts'
import type { SessionUser } from './user.tsx'

type Client = typeof import('./errorReportingClient.ts')

/** Loaded only where the deployment names an address. */
let client: Promise<Client> | undefined

/** Starts to report what nobody catches. */
export function startErrorReporting() {
  const address = deployment.errorReportAddress
  if (!address) return
  client = import('./errorReportingClient.ts').then((loaded) => {
    loaded.start(address)
    return loaded
  })
  // Errors that are never reported are still on the console.
  client.catch((error: unknown) => console.debug('Error reporting is not available.', error))
}

/** Answers the id under which support finds the report; undefined where nothing is reported. */
export const reportError = async (error: unknown) => (await client?.catch(() => undefined))?.report(error)

/** Names the user of later reports; null after he has signed out. */
export async function setErrorReportUser(user: SessionUser | null) {
  const reporting = await client?.catch(() => undefined)
  if (!user) return reporting?.setUser(null)
  const { kundennummer, benutzerCode, email } = user
  reporting?.setUser({
    id: `${kundennummer}-${benutzerCode}`,
    customer: String(kundennummer),
    ...(String(kundennummer) === deployment.errorReportCustomer && { email }),
  })
}
