import { createContext, type ReactNode, useMemo } from 'react'
import { useRequired } from '../lib/useRequired.ts'
import type { SdObjType } from './enums.ts'
import type { DataFilter } from './request.ts'
import { useDataProvider } from './useDataProvider.ts'

interface DocumentClass {
  id: number | string
  convertedItem: unknown
  name: string
  businessPartnerType: SdObjType
}
const DocumentClassesContext = createContext<{ all: DocumentClass[]; pending: boolean; failed: boolean } | null>(null)

/** Loads the document classes once for all screens. */
export function DocumentClassesContextProvider({ children }: { children: ReactNode }) {
  const {
    data: all,
    pending,
    failed,
  } = useDataProvider({
    operationName: 'GetDocumentClasses',
    entity: 'documentClass',
    data: { id: null, convertedItem: null, name: null, businessPartnerType: null },
  })
  const classes = useMemo(() => ({ all, pending, failed }), [all, pending, failed])
  return <DocumentClassesContext value={classes}>{children}</DocumentClassesContext>
}

const useClassesContext = () =>
  useRequired(DocumentClassesContext, 'useDocumentClassesContext must be used within <DocumentClassesContextProvider>')

/** The document classes for customers, suppliers or projects, or all of them. */
export function useDocumentClasses({ businessPartnerType }: { businessPartnerType?: SdObjType } = {}) {
  const { all } = useClassesContext()
  return useMemo(
    () =>
      all.filter((documentClass) => !businessPartnerType || documentClass.businessPartnerType === businessPartnerType),
    [all, businessPartnerType],
  )
}

/** For screens that would shift their layout when the classes arrive. */
export const useAreDocumentClassesKnown = () => !useClassesContext().pending

/** Whether the company has no document class with this name. False while the classes are loading. */
export function useIsUnknownDocumentClass(name: string) {
  const { all, pending, failed } = useClassesContext()
  return !pending && !failed && !all.some((documentClass) => documentClass.name === name)
}

export const DOCUMENT_PARENT_FIELD = 'documentParentCode'
/** Excludes the documents that belong to another document. */
export const TOP_LEVEL_DOCUMENTS_SELECTOR: DataFilter = [
  { $or: [{ [DOCUMENT_PARENT_FIELD]: { $eq: 0 } }, { [DOCUMENT_PARENT_FIELD]: { $eq: null } }] },
]
