// Until src/pickers has them.
import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useState } from 'react'
import { useDataProvider } from '../data/useDataProvider.ts'
import { ListPicker, type ListPickerProps } from '../pickers/ListPicker.tsx'

type Props = Pick<ListPickerProps, 'value' | 'onChange' | 'onClose'>

/**
 * Lists the departments of one company. Its `partner` is taken out of the props so that it isn't
 * passed on to ListPicker.
 */
export function DepartmentPicker({ partner, ...props }: Props & { partner: { entity: string; id: number } }) {
  // The entity decides which variable carries the id: 'supplier' with id 7 gives `lieferantenCode:
  // [7]`, and any other entity gives `kundenCode: [7]`.
  const { data } = useDataProvider({
    entity: 'department',
    data: { id: null, name: null },
    vars: { [partner.entity === 'supplier' ? 'lieferantenCode' : 'kundenCode']: [partner.id] },
  })
  return (
    <ListPicker
      {...props}
      entity="department"
      data={{ id: null }}
      filterBy="name"
      fixedDataSet={{ data }}
      renderItemContent={({ name }) => <span>{name}</span>}
    />
  )
}

export function PostalCodePicker(props: Props) {
  const [search, setSearch] = useState('')
  // Typing "80" sends "80%", while an empty search sends undefined instead of a bare "%". Each
  // query asks for page 0 with 100 codes, so longer lists are narrowed by typing more.
  const { data } = useQuery<{ getPostalCodes: { data: string[] } }>(
    gql`
      query GetPostalCodes($postalCodeFilter: String, $querySize: Int, $queryPage: Int) {
        getPostalCodes(postalCodeFilter: $postalCodeFilter, querySize: $querySize, queryPage: $queryPage) { total data }
      }
    `,
    { variables: { postalCodeFilter: search ? `${search}%` : undefined, querySize: 100, queryPage: 0 } },
  )
  // The server returns plain strings, so each code serves as both `id` and `postalCode`. Until
  // data arrives, the list is empty.
  return (
    <ListPicker
      {...props}
      entity="customer"
      data={{ id: null }}
      filterBy="postalCode"
      fixedDataSet={{ data: (data?.getPostalCodes.data ?? []).map((code) => ({ id: code, postalCode: code })) }}
      renderItemContent={({ postalCode }) => <span>{postalCode}</span>}
      onSearchValueChange={setSearch}
    />
  )
}
