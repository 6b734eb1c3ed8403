// Copies and converts documents, and lists the positions of all documents.
import { own } from '../context.ts'
import { documentKinds, headSums, successor } from '../erp.ts'
import { recalculated } from '../positions.ts'
import { listOf } from '../query.ts'
import { highest } from '../rules.ts'
import type { Row } from '../store.ts'

/** The reasons why a conversion is not possible. */
function refusals(from: string, to: string, sources: Row[]) {
  const companies = new Set(sources.map((row) => `${row.hauptadresseCompanyType} ${row.hauptadresseCompanyCode}`))
  const isSupplier = sources.some(({ hauptadresseCompanyType }) => hauptadresseCompanyType === 'LIEFERANT')
  return [
    !sources.length && 'Den Beleg gibt es nicht mehr.',
    companies.size > 1 && 'Die Belege gehören verschiedenen Firmen und können nicht zusammengefasst werden.',
    from !== to && sources.some(({ abgelehnt }) => abgelehnt) && 'Das Angebot ist abgelehnt.',
    from !== to && sources.some(({ positionen }) => !(positionen as Row[]).length) && 'Der Beleg hat keine Positionen.',
    isSupplier &&
      ['offer', 'contract', 'invoice'].includes(to) &&
      'Aus Belegen von Lieferanten wird kein Verkaufsbeleg.',
  ].filter((message) => typeof message === 'string')
}

export default {
  convertBzObject: own(({ request }, context) => {
    const { store, user, sandbox } = context
    const from = documentKinds[request.sourceBzObjectType]!
    const to = documentKinds[request.targetBzObjectType]!
    const sources: Row[] = (request.sourceBzObjectCodes as number[]).flatMap((code) => {
      const source = store.get(from, code)
      return source ? [source] : []
    })
    const errors = refusals(from, to, sources).map((data) => ({
      __typename: 'ValidationMessage',
      property: 'positionen',
      data,
      apiValidationErrorType: 'CONVERSION_REFUSED',
    }))
    if (errors.length) return { code: null, bzObject: null, errors }

    const number = highest(store, to) + 1
    const now = new Date().toISOString()
    const head = {
      number,
      contractNumber: String(number),
      date: now,
      contractDate: now,
      insertTime: now,
      userId: user.code,
      isClosed: false,
      frozen: false,
    }
    const parts = sources.map((source) => successor(from, to, source, head, sandbox.nextNumber))
    const positionen = recalculated(parts.flatMap((part) => part.positionen))
    const bzObject = store.put(to, { ...parts[0], positionen, ...headSums(to, positionen) }, { by: user.code })
    // The source of a conversion is closed.
    if (from !== to)
      for (const { code } of sources)
        store.put(from, { code, eingefroren: true, abgeschlossen: true }, { by: user.code })
    return { code: bzObject.code, bzObject, errors: [] }
  }),

  getPositionen: own(({ bzObjTypes, includeKomponenten, ...args }, { store }) => {
    const kinds: string[] = bzObjTypes?.length ? bzObjTypes : Object.keys(documentKinds)
    const positions = kinds.flatMap((bzObjType) =>
      store
        .all(documentKinds[bzObjType]!)
        .flatMap((bzObjekt) =>
          (bzObjekt.positionen as Row[])
            .filter(({ posCode }) => includeKomponenten || !posCode)
            .map((position) => ({ ...position, bzObjType, bzObjMemberCode: bzObjekt.code, bzObjekt })),
        ),
    )
    return listOf('position', positions, args, store)
  }),
}
