import { BasicTable, type BasicTableProps } from '../../tables/grid/BasicTable.tsx'

/** A small table in a form or preview. It renders all rows and is as high as they are. */
export const MaskOverlayTable = (table: BasicTableProps) => (
  <BasicTable selectableRows rowHeightRem="2.5rem" isVirtual={false} fitContentHeight {...table} />
)
