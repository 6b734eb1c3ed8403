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

/** The fields of a new customer or supplier that were found in a text. */
export type CompanyFields = Partial<Record<keyof typeof fields, string | null>>

/** Asks the server to extract a company's address from a text, such as the legal notice of its website. */
export function useReadLegalNotice() {
  const readRecords = useReadRecords()
  return useCallback(
    async (legalNotice: string, plainText = legalNotice): Promise<CompanyFields> => {
      const [found] = await readRecords({
        untyped: true,
        entity: 'legalNoticeParseResult',
        data: fields,
        vars: { legalNotice },
      }).catch(() => [])
      // If the server finds nothing, the whole text goes into the first field so that the user can work with it.
      if (!found) return { firm1: plainText }
      const { __typename, ...company } = found
      return company
    },
    [readRecords],
  )
}
