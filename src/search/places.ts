import { deployment } from '../core/deployment.ts'
import type { CompanyFields } from '../data/legalNotice.ts'
import { language } from '../i18n/texts.ts'

/** A company from the map service. */
export interface Place {
  place_id: string
  name: string
  formatted_address: string
}

interface PlaceDetails {
  name?: string
  address_components?: { types: string[]; short_name: string }[]
  website?: string
  international_phone_number?: string
}

interface Answer<Result> {
  status: string
  results?: Result[]
  result?: Result
  /** The required attributions, as HTML. */
  html_attributions?: string[]
}

async function ask<Result>(path: string, parameters: Record<string, string>, signal?: AbortSignal) {
  const address = new URL(path, deployment.mapOrigin)
  const query = { ...parameters, language: language(), key: deployment.mapKey ?? '' }
  for (const [name, value] of Object.entries(query)) address.searchParams.set(name, value)
  const response = await fetch(address, { signal })
  return (await response.json()) as Answer<Result>
}

export async function findPlaces(query: string, signal: AbortSignal) {
  const answer = await ask<Place>('/places', { query, type: 'establishment' }, signal)
  if (answer.status !== 'OK' && answer.status !== 'ZERO_RESULTS')
    throw new Error(`Failed to fetch places (Status ${answer.status})`)
  return { places: answer.results?.slice(0, 5) ?? [], attributions: answer.html_attributions ?? [] }
}

export async function findDetails(placeId: string) {
  const fields = 'name,address_components,website,international_phone_number'
  const { status, result } = await ask<PlaceDetails>('/places/details', { placeId, fields })
  if (status !== 'OK' || !result) throw new Error(`Failed to fetch place details (Status ${status})`)
  return result
}

/** The values of a new customer or supplier that come from the map service. */
export function placeToBusinessPartner(place: PlaceDetails): CompanyFields {
  const part = (type: string) => place.address_components?.find(({ types }) => types.includes(type))?.short_name
  const joined = (parts: (string | undefined)[], separator: string) =>
    parts.filter(Boolean).join(separator) || undefined
  const city = part('locality')
  return {
    firm1: place.name,
    name: joined([place.name, city], ', '),
    street: joined([part('route'), part('street_number')], ' '),
    postalCode: part('postal_code'),
    city,
    country: part('country'),
    phoneNumber: place.international_phone_number,
    website: place.website,
  }
}
