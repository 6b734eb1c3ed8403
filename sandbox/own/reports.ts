// Printed documents.
import { GraphQLError } from 'graphql'
import { own } from '../context.ts'
import { documentKinds } from '../erp.ts'
import { documentPdf, isCreditNote, nameOfPaper } from '../papers.ts'
import type { Row } from '../store.ts'

export default {
  createCrystalReport: own(({ input }, { store, sandbox, tenant }) => {
    if (!input) return null
    const { bzObjType, reportCode, objectCode, options = [] } = input as Row & { options?: Row[] }
    const kind = documentKinds[bzObjType === 'BEDARF' ? 'BEDARFSANFORDERUNG' : String(bzObjType)]
    const document = kind && store.get(kind, objectCode)
    const report = store.get('report', reportCode)
    if (!document || !report)
      throw new GraphQLError('Das Formular oder der Beleg fehlt.', { extensions: { code: 'FILE_NOT_FOUND' } })
    // Customers read the title, so it does not contain the name of the standard template.
    const isPlain = report.standardReport || isCreditNote(kind, document)
    const title = isPlain ? nameOfPaper(kind, document) : `${report.notiz} ${document.nummer}`
    const chosen = (report.reportOptions as Row[]).filter(({ optionId }) =>
      options.some((option) => option.optionId === optionId && option.value),
    )
    const notes = chosen.map(({ displayname }) => String(displayname))
    const bytes = documentPdf(kind, document, { get: store.get, tenant }, { title, notes })
    const tempFileId = sandbox.files.make(`${title}.pdf`, 'application/pdf', bytes)
    return {
      displayName: title,
      tempFileId,
      tempFile: {
        id: tempFileId,
        dateiname: `${title}.pdf`,
        datum: new Date().toISOString(),
        fileInfos: sandbox.files.infos(tempFileId),
      },
    }
  }),
}
