import { gql } from '@apollo/client'
import { useQuery } from '@apollo/client/react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useStable } from '../../lib/equal.ts'
import { stripSeparators, transliterateUmlauts } from '../../lib/text.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import type { ContactPartner } from './partner.ts'
import { usePartnerContacts } from './usePartnerContacts.ts'

interface Names {
  firstname?: string | null
  lastname?: string | null
}

interface Options extends Names {
  partner?: ContactPartner
}

const SUGGEST = gql`
  query suggestContactEMailAddress(
    $businesspartnerType: SdObjType
    $businessPartnerId: Int
    $firstname: String
    $lastname: String
  ) {
    suggestContactEMailAddress(
      sdObjType: $businesspartnerType
      sdObjMemberCode: $businessPartnerId
      firstname: $firstname
      lastname: $lastname
    )
  }
`

/**
 * Suggests email addresses for a person: one that follows the pattern of the colleagues' addresses, and common forms.
 */
export function useContactEmailSuggestions({ firstname, lastname, partner }: Options) {
  const typed = useStable({ firstname: plain(firstname), lastname: plain(lastname) })
  const names = useDebounced(typed, 250)
  const { hasEmailScheme } = usePartnerContacts(partner)
  const { data: found } = useDataProvider(
    {
      entity: partner?.entity ?? 'customer',
      data: { id: null, eMail: null },
      filter: [{ id: { $eq: partner?.id } }],
      skip: !partner,
    },
    1,
  )
  const { data, loading } = useQuery<{ suggestContactEMailAddress: string | null }>(SUGGEST, {
    variables: { businesspartnerType: partner?.type, businessPartnerId: partner?.id, ...names },
    skip: !hasEmailScheme,
  })
  const isAnswered = typed === names && !loading
  // Domains can contain umlauts.
  const suggested = (data?.suggestContactEMailAddress ?? '').replace(/^[^@]*/, transliterateUmlauts)
  const patterns = emailPatterns({ firstname, lastname }, found[0]?.eMail)
  return {
    options: [...new Set([suggested, ...patterns].filter(Boolean))],
    /** The server's suggestion for the current name; undefined while loading or if there is none. */
    distinctEmailSuggestion: (isAnswered && suggested) || undefined,
  }
}

/** Common forms of a person's address with the domain of the company's address. */
export function emailPatterns({ firstname, lastname }: Names, companyAddress?: string | null) {
  const [, domain] = companyAddress?.split('@') ?? []
  if (!domain) return []
  const first = plain(firstname?.toLowerCase())
  const last = plain(lastname?.toLowerCase())
  const both = first && last ? [`${first[0]}.${last}`, `${first}.${last}`, first[0] + last, first[0]! + last[0]] : []
  return [first, ...both, last].filter(Boolean).map((localPart) => `${localPart}@${domain}`)
}

/** Letters that Unicode does not split into a plain letter and an accent. */
const LETTERS: Record<string, string> = { ı: 'i', ł: 'l', Ł: 'L', đ: 'd', Đ: 'D', ø: 'oe', Ø: 'Oe', æ: 'ae', Æ: 'Ae' }

/** Converts a name to the characters allowed in an address: "Ayşe" to "Ayse". */
const plain = (name?: string | null) =>
  transliterateUmlauts(stripSeparators(name ?? ''))
    .normalize('NFD')
    .replace(/[^ -~]/g, (letter) => LETTERS[letter] ?? '')
