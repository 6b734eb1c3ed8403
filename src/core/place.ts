import { deployment } from './deployment.ts'

interface Place {
  street?: string | null
  postalCode?: string | null
  city?: string | null
}

/** An address in one line, with a link to the public map page if it is complete and a page is configured. */
export function onMap({ street, postalCode, city }: Place) {
  const address = [street, [postalCode, city].filter(Boolean).join(' ')].filter(Boolean).join(', ')
  const map = deployment.mapAddress && street && postalCode && city ? new URL(deployment.mapAddress) : undefined
  map?.searchParams.set('q', address)
  return { address, href: map?.href }
}
