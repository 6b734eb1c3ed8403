import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'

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
export const useGetCities = (filter: Filter, skip = false) => useFound(GET_CITIES, filter, skip)

/** Matching postal codes, at most a hundred. */
export const useGetPostalCodes = (filter: Pick<Filter, 'postalCodeFilter'>) => useFound(GET_POSTAL_CODES, filter)

/** `found` is undefined until the server answers, and after an error. */
function useFound(query: typeof GET_CITIES, filter: Filter, skip = false) {
  const { data, loading, error, refetch } = useQuery<Answer>(query, {
    variables: { ...filter, ...firstPage },
    skip,
    notifyOnNetworkStatusChange: true,
  })
  // A repeated error is already shown to the user.
  const retry = () =>
    refetch().then(
      () => {},
      () => {},
    )
  return { found: skip ? undefined : data?.found.data, loading, failed: !!error, refetch: retry }
}
