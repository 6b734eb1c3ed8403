import type { FileRequestType } from '../../../data/files.tsx'
import type { AnyRecord, AnyShape } from '../../../data/request.ts'

export interface PdfTarget {
  entityType: 'document' | 'inboundInvoice' | 'letter'
  entityId: number
  /** The id of the file, because a record can have several. */
  docId: number
}

const fileInfos = { previewMimeType: null, previewUrl: null, fileEntityFilename: null } as const

interface Kind {
  fields: AnyShape
  filesOf: (record: AnyRecord) => AnyRecord[]
  fileType: FileRequestType
}

/** Where records store PDFs that can be annotated, and the server's names for them. */
export const kinds: Record<PdfTarget['entityType'], Kind> = {
  document: {
    fields: { id: null, fileInfos, childDocuments: [{ id: null, fileInfos }] },
    filesOf: (document: AnyRecord) => [document, ...(document.childDocuments ?? [])],
    fileType: 'Dokument',
  },
  inboundInvoice: {
    fields: { id: null, belegList: [{ id: null, fileInfos }] },
    filesOf: (invoice: AnyRecord) => invoice.belegList ?? [],
    fileType: 'Datei',
  },
  letter: {
    fields: { id: null, fileInfos },
    filesOf: (letter: AnyRecord) => [letter],
    fileType: 'Brief',
  },
}

export const canHoldPdf = (entityType = ''): entityType is PdfTarget['entityType'] => Object.hasOwn(kinds, entityType)
