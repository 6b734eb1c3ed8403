import type { CellProps } from '../../tables/columns.ts'
import { TextCell } from '../../tables/grid/cells.tsx'

/** Photos are often stored without a subject. The name of the file then stands in for it. */
export const SubjectCell = (cell: CellProps) => (
  <TextCell {...cell} value={cell.value || cell.row.original.fileInfos?.fileEntityFilename} />
)
