import type { AnyRecord } from '../../data/request.ts'
import { entityName, t } from '../../i18n/texts.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { isCreditNote } from '../report/reportTexts.ts'

/** What users call a document, such as "Angebot 4711". */
export const documentTitle = (kind: DocumentKind, document: AnyRecord = {}) =>
  [isCreditNote(kind, document) ? t('COMMON.CREDIT_NOTE') : entityName(kind), document[recordKinds[kind].number]]
    .filter(Boolean)
    .join(' ')
