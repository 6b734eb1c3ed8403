import type {
  Content,
  ContentColumns,
  ContentText,
  CustomTableLayout,
  TableCell,
  TDocumentDefinitions,
} from 'pdfmake/interfaces'

// What a PDF is made of, in points. Reports know no more of the generator than this.
export type PdfBlock = Content
export type PdfText = string | ContentText
export type PdfColumns = ContentColumns
export type PdfCell = TableCell
export type PdfTableLayout = CustomTableLayout
export type PdfDefinition = TDocumentDefinitions
