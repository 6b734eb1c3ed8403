import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'

interface Filter {
  /** Texts in which "%" stands for anything. */
  postalCodeFilter?: string
  cityFilter?: string
}

const GET_CITIES = gql`
  query GetCities($postalCodeFilter: String, $cityFilter: String, $querySize: Int, $queryPage: Int) {
    getCities(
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

/** The names of the cities that match, at most a hundred. */
export function useGetCities(filter: Filter, skip = false) {
  // While the next answer is on its way the last one can still be narrowed down.
  const { data, previousData = data } = useQuery<{ getCities: { total: number; data: string[] } }>(GET_CITIES, {
    variables: { ...filter, querySize: 100, queryPage: 0 },
    skip,
  })
  return skip ? undefined : (data ?? previousData)?.getCities.data
}
