import type {
  Content,
  ContentColumns,
  ContentText,
  CustomTableLayout,
  TableCell,
  TDocumentDefinitions,
} from 'pdfmake/interfaces'

// The types of PDF content, measured in points. Reports use these only, so they do not depend on the generator.
export type PdfBlock = Content
export type PdfText = string | ContentText
export type PdfColumns = ContentColumns
export type PdfCell = TableCell
export type PdfTableLayout = CustomTableLayout
export type PdfDefinition = TDocumentDefinitions
