import { useCallback } from 'react'
import { useReadRecords } from './readRecords.ts'

const fields = {
  name: null,
  firm1: null,
  firm2: null,
  firm3: null,
  street: null,
  country: null,
  city: null,
  vatId: null,
  eMail: null,
  website: null,
  postalCode: null,
  phoneNumber: null,
  faxNumber: null,
} as const

/** The fields of a new customer or supplier, as far as a text names them. */
export type CompanyFields = Partial<Record<keyof typeof fields, string | null>>

/** Has the server find a company's address in a text, such as the legal notice of its web site. */
export function useReadLegalNotice() {
  const readRecords = useReadRecords()
  return useCallback(
    async (legalNotice: string, plainText = legalNotice): Promise<CompanyFields> => {
      const answer = await readRecords({
        untyped: true,
        entity: 'legalNoticeParseResult',
        data: fields,
        vars: { legalNotice },
      }).catch(() => [])
      const [found] = [answer].flat()
      // Nobody has to find the text again of which the server makes nothing.
      if (!found) return { firm1: plainText }
      const { __typename, ...company } = found
      return company
    },
    [readRecords],
  )
}
