import { BasicTable, type BasicTableProps } from '../../tables/grid/BasicTable.tsx'

interface Props extends Omit<BasicTableProps, 'hideHeader'> {
  hiddenHeader?: boolean
}

/** A small table inside a form or preview: as high as its rows, all of which are there. */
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
