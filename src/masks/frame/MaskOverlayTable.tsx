import { BasicTable, type BasicTableProps } from '../../tables/grid/BasicTable.tsx'

/** A small table inside a form or preview: as high as its rows, all of which are there. */
export const MaskOverlayTable = (table: BasicTableProps) => (
  <BasicTable selectableRows rowHeightRem="2.5rem" isVirtual={false} fitContentHeight {...table} />
)
