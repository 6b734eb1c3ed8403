import { gql } from '@apollo/client'
import { useApolloClient, useQuery } from '@apollo/client/react'

interface Filter {
  /** Search patterns, in which "%" is a wildcard. */
  postalCodeFilter?: string
  cityFilter?: string
}

interface Answer {
  found: { total: number; data: string[] }
}

const GET_CITIES = gql`
  query GetCities($postalCodeFilter: String, $cityFilter: String, $querySize: Int, $queryPage: Int) {
    found: getCities(
      postalCodeFilter: $postalCodeFilter
      cityFilter: $cityFilter
      querySize: $querySize
      queryPage: $queryPage
    ) {
      total
      data
    }
  }
`
const GET_POSTAL_CODES = gql`
  query GetPostalCodes($postalCodeFilter: String, $querySize: Int, $queryPage: Int) {
    found: getPostalCodes(postalCodeFilter: $postalCodeFilter, querySize: $querySize, queryPage: $queryPage) {
      total
      data
    }
  }
`

const firstPage = { querySize: 100, queryPage: 0 }

/** Names of matching cities, at most a hundred. */
export const useGetCities = (filter: Filter) => useFound(GET_CITIES, filter)

/** Returns a function that finds the names of the cities with a postal code. */
export function useFindCities() {
  const client = useApolloClient()
  return async (postalCodeFilter: string) => {
    if (!postalCodeFilter) return []
    const { data } = await client.query<Answer>({ query: GET_CITIES, variables: { postalCodeFilter, ...firstPage } })
    return data?.found.data ?? []
  }
}

/** Matching postal codes, at most a hundred. */
export const useGetPostalCodes = (filter: Pick<Filter, 'postalCodeFilter'>) => useFound(GET_POSTAL_CODES, filter)

/** `found` is undefined until the server answers, and after an error. */
function useFound(query: typeof GET_CITIES, filter: Filter) {
  const { data, loading, error, refetch } = useQuery<Answer>(query, {
    variables: { ...filter, ...firstPage },
    notifyOnNetworkStatusChange: true,
  })
  // A repeated error is already shown to the user.
  const retry = () =>
    refetch().then(
      () => {},
      () => {},
    )
  return { found: data?.found.data, loading, failed: !!error, refetch: retry }
}
