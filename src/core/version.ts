import type { ApolloLink } from '@apollo/client'
import { createContext } from 'react'
import packageJson from '../../package.json' with { type: 'json' }
import { useRequired } from '../lib/useRequired.ts'

declare const __REVISION__: string

export const APP_VERSION = packageJson.version
/** The source revision that this build was made from. */
export const REVISION = __REVISION__
/** The oldest server that this client understands. */
const MIN_API_VERSION = '5.1.299.0'

/** The four numbers of a version such as "5.1.299.0". */
export function parseVersion(text: string) {
  const parts = text.split('.')
  const numbers = parts.map(Number)
  const isCanonical =
    parts.length === 4 && numbers.every((part, i) => part >= 0 && /^\d+$/.test(parts[i]!) && `${part}` === parts[i])
  if (!isCanonical) throw new Error(`Could not parse version string ${text}`)
  return numbers
}

/** How a server's version stands to the oldest one we understand. */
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

/** The link that belongs into the chain of every GraphQL client. */
export const ApiVersionLinkContext = createContext<{ link: ApolloLink } | null>(null)

/** The server's version as last heard, "" until the first answer. */
export const ApiVersionContext = createContext<{ version: string } | null>(null)

export const useApiVersionContext = () =>
  useRequired(ApiVersionContext, 'useApiVersionContext must be used within a <ApiVersionContextProvider>')
