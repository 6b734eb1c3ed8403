import { BasicTable, type BasicTableProps } from '../../tables/grid/BasicTable.tsx'

interface Props extends Omit<BasicTableProps, 'hideHeader'> {
  hiddenHeader?: boolean
}

/** A small table in a form or preview. It renders all rows and is as high as they are. */
export const MaskOverlayTable = ({ hiddenHeader = false, ...table }: Props) => (
  <BasicTable
    selectableRows
    rowHeightRem="2.5rem"
    isVirtual={false}
    fitContentHeight
    hideHeader={hiddenHeader}
    {...table}
  />
)
