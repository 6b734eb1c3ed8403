import type { ApolloClient } from '@apollo/client'
import { CombinedGraphQLErrors } from '@apollo/client/errors'
import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { type AnyRecord, buildFieldSpecs } from '../../data/request.ts'
import { ServerErrors } from '../../data/serverErrors.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { t, textOf } from '../../i18n/texts.ts'
import { useStable } from '../../lib/equal.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { buildQuery } from '../../model/operation.ts'

/** The type of reports that offers and contracts share. */
const shared = 'ANGEBOT_AUFTRAG'
const kindsOf = (kind: DocumentKind) => {
  if (kind === 'demand') return ['BEDARF']
  const type = ObjectTypeByEntity[kind]!
  return kind === 'offer' || kind === 'contract' ? [type, shared] : [type]
}

/** The server's reports for a kind of document. The first one is the default. */
export function useReports(kind: DocumentKind) {
  const { value: last } = useSetting(SettingsCatalogue.lastReport(kind))
  const { data } = useDataProvider({
    entity: 'report',
    data: {
      id: null,
      bzObjType: null,
      reportFileName: null,
      note: null,
      standardReport: null,
      reportOptions: [{ displayname: null, fullname: null, optionId: null, visibleForBzObjectType: null }],
    },
    filter: [{ bzObjType: { $in: kindsOf(kind) } }],
    sort: [{ field: 'note', direction: 'ASCENDING' }],
    background: true,
  })
  const reports = data.flatMap((report) => (report?.reportFileName?.endsWith('.rpt') ? [report] : []))
  return inOrder(reports, last)
}
export type Report = ReturnType<typeof useReports>[number]

/**
 * A report of exactly this kind comes first: one that offers and contracts share may call an order an offer. Then the
 * one that the user has used last, then the standard report.
 */
export function inOrder<Item extends Partial<AnyRecord>>(reports: readonly Item[], last: number | null) {
  const rank = ({ id, bzObjType, standardReport }: Item) =>
    Number(bzObjType !== shared) * 4 + Number(id === last) * 2 + Number(!!standardReport)
  return reports.toSorted((one, other) => rank(other) - rank(one))
}

export function useRememberReport(kind: DocumentKind) {
  const { value, set } = useSetting(SettingsCatalogue.lastReport(kind))
  return ({ id }: Report) => {
    if (id !== value) void set(id)
  }
}

interface Wish {
  kind: DocumentKind
  documentId: number
  report: Report
  /** The chosen options by id. */
  options: Readonly<Record<string, boolean>>
}

const inputOf = ({ kind, documentId, report, options }: Wish) => ({
  bzObjType: report.bzObjType === shared ? ObjectTypeByEntity[kind] : report.bzObjType,
  reportCode: report.id,
  objectCode: documentId,
  options: Object.entries(options).map(([optionId, value]) => ({ optionId: Number(optionId), value })),
})
type Input = ReturnType<typeof inputOf>

interface Answer {
  to: Input
  attempt: number
  /** The temporary file with the PDF. */
  file?: AnyRecord
  errors?: string[]
}

/** Lets the server print the document, again after each change of report or options. */
export function useServerReport(wish: Wish | undefined) {
  const client = useApolloClient()
  const input = useStable(wish && inputOf(wish))
  const [answer, setAnswer] = useState<Answer>()
  const [attempt, setAttempt] = useState(1)
  useEffect(() => {
    if (!input) return
    let isOutdated = false
    print(client, input).then(
      (file) => isOutdated || setAnswer({ to: input, attempt, file }),
      (error: unknown) => isOutdated || setAnswer({ to: input, attempt, errors: messagesOf(error) }),
    )
    return () => {
      isOutdated = true
    }
  }, [client, input, attempt])
  const isAnswered = !!answer && answer.to === input && answer.attempt === attempt
  return {
    file: isAnswered ? answer.file : undefined,
    errors: isAnswered ? answer.errors : undefined,
    isPrinting: !!input && !isAnswered,
    tryAgain: () => setAttempt(attempt + 1),
  }
}

async function print(client: ApolloClient, input: Input) {
  const { query } = buildQuery({
    operationName: 'CreateCrystalReport',
    rootField: { name: 'createCrystalReport', params: [{ name: 'input', type: 'CreateCrystalReportRequest' }] },
    fields: buildFieldSpecs(result, 'createReportResult'),
  })
  // Not cached: although it is a query, it creates a temporary file, and an old answer may name a deleted one.
  const { data } = await client.query<AnyRecord>({ query, variables: { input }, fetchPolicy: 'no-cache' })
  const file = data?.createCrystalReport?.tempFile
  if (!file) throw new Error('The server has printed nothing.')
  return file as AnyRecord
}

const result = {
  displayName: null,
  tempFileId: null,
  tempFile: {
    id: null,
    fileName: null,
    date: null,
    fileInfos: {
      downloadMimeType: null,
      downloadUrl: null,
      fileEntityFilename: null,
      previewUrl: null,
      previewMimeType: null,
      fileSize: null,
      fileRequestType: null,
    },
  },
} as const

const messagesOf = (error: unknown) =>
  CombinedGraphQLErrors.is(error)
    ? ServerErrors.parseErrors(error.errors).map(({ code, message }) => textOf('ERROR', code) ?? message)
    : [t('ERROR.COULD_NOT_REACH_SERVICE')]
