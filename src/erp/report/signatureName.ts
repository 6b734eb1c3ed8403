import type { SimpleReportSignatureNameSource } from '../../core/settings/catalogue.ts'
import type { AnyRecord } from '../../data/request.ts'

type NameSource = keyof typeof SimpleReportSignatureNameSource

type Person = AnyRecord | null | undefined
/** The persons whose name can be printed under a signature. */
const signers: Record<NameSource, (document: AnyRecord) => Person> = {
  user: ({ user }) => user,
  user2: ({ user2 }) => user2,
  contact: ({ businessPartnerContactCombined: partner }) => partner?.contact,
  additionalContact1: ({ additionalAddress1: address }) => address?.contact,
  additionalContact2: ({ additionalAddress2: address }) => address?.contact,
  additionalContact3: ({ additionalAddress3: address }) => address?.contact,
}
export const nameSources = Object.keys(signers) as NameSource[]

export const signatureName = (document: AnyRecord, source: NameSource): string =>
  signers[source](document)?.displayName ?? ''
