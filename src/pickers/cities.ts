import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'

interface Filter {
  /** Texts in which "%" stands for anything. */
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

/** The names of the cities that match, at most a hundred; undefined until they are known. */
export function useGetCities(filter: Filter, skip = false) {
  const { data } = useQuery<Answer>(GET_CITIES, { variables: { ...filter, ...firstPage }, skip })
  return skip ? undefined : data?.found.data
}

/** The postal codes that match, at most a hundred; undefined until they are known. */
export function useGetPostalCodes(filter: Pick<Filter, 'postalCodeFilter'>) {
  return useQuery<Answer>(GET_POSTAL_CODES, { variables: { ...filter, ...firstPage } }).data?.found.data
}
