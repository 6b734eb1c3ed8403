import { deployment } from './deployment.ts'
import type { SessionUser } from './user.tsx'

type Client = typeof import('./errorReportingClient.ts')

/** Loads only if the deployment sets an address. */
let client: Promise<Client> | undefined

/** Starts to report uncaught errors. */
export function startErrorReporting() {
  const address = deployment.errorReportAddress
  if (!address) return
  client = import('./errorReportingClient.ts').then((loaded) => {
    loaded.start(address)
    return loaded
  })
  // Without error reporting, errors still appear on the console.
  client.catch((error: unknown) => console.debug('Error reporting is not available.', error))
}

/** Returns the id of the report for support; undefined if error reporting is off. */
export const reportError = async (error: unknown) => (await client?.catch(() => undefined))?.report(error)

/** Sets the user of later reports; null after signing out. */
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
