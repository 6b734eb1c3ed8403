import type { ApolloLink } from '@apollo/client'
import { createContext } from 'react'
import packageJson from '../../package.json' with { type: 'json' }
import { useRequired } from '../lib/useRequired.ts'

declare const __REVISION__: string
declare const __BUILD_DATE__: string

export const APP_VERSION = packageJson.version
/** The source revision of this build. */
export const REVISION = __REVISION__
/** Differs between builds even if they were made without git and have no revision. */
export const BUILD = `${REVISION} ${__BUILD_DATE__}`
/** The oldest server version that this client supports. */
const MIN_API_VERSION = '5.1.299.0'

/** Splits a version such as "5.1.299.0" into its four numbers. */
export function parseVersion(text: string) {
  const parts = text.split('.')
  const numbers = parts.map(Number)
  const isCanonical =
    parts.length === 4 && numbers.every((part, i) => part >= 0 && /^\d+$/.test(parts[i]!) && `${part}` === parts[i])
  if (!isCanonical) throw new Error(`Could not parse version string ${text}`)
  return numbers
}

/** Compares a server's version with `MIN_API_VERSION`. */
export function compareApiVersion(text: string) {
  const minimum = parseVersion(MIN_API_VERSION)
  const difference = parseVersion(text)
    .map((part, i) => part - minimum[i]!)
    .find((part) => part !== 0)
  const isLower = difference !== undefined && difference < 0
  return {
    satisfies: !isLower,
    isLower,
    isGreater: !isLower && difference !== undefined,
    isExact: difference === undefined,
  }
}

/** The Apollo link that every GraphQL client must include. */
export const ApiVersionLinkContext = createContext<{ link: ApolloLink } | null>(null)

/** The last version that the server has sent; "" until the first response. */
export const ApiVersionContext = createContext<{ version: string } | null>(null)

export const useApiVersionContext = () =>
  useRequired(ApiVersionContext, 'useApiVersionContext must be used within a <ApiVersionContextProvider>')
