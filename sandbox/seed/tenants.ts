// The companies of the group. Most users belong to the first two.
import type { Kit } from './kit.ts'

export const tenantCodes = Array.from({ length: 40 }, (_, index) => index + 1)

/** Some names are almost the same, and one is empty. */
const nameOf = (code: number) => {
  if (code === 1) return 'Musterwerk GmbH'
  if (code === 2) return 'Musterwerk Service GmbH'
  return code === 17 ? '' : `Musterwerk Niederlassung ${code} Verwaltungs- und Beteiligungsgesellschaft mbH`
}

export function seedTenants({ put }: Kit) {
  put(
    'tenant',
    tenantCodes.map((code) => ({
      code,
      name: nameOf(code),
      staat: 'DE',
      strasse: code === 2 ? 'Bahnhofstraße 3' : 'Vahrenwalder Straße 212',
      ort: code === 2 ? 'Kassel' : 'Hannover',
      pLZ: code === 2 ? '34117' : '30159',
    })),
  )
}
