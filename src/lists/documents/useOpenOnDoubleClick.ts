import { webAddress } from '../../lib/webAddress.ts'
import type { EntityTableData } from '../../tables/useEntityTableData.ts'

/** A double click opens the file itself where the file service offers it; folders of documents have none of their own. */
export function useOpenOnDoubleClick({ selectedEntity }: EntityTableData) {
  return {
    onRowDoubleClick: () => {
      const address = webAddress(selectedEntity?.fileInfos?.fileServiceProviderInfos?.fspUrl)
      if (!address || selectedEntity?.childDocuments?.length > 0) return false
      window.open(address, '_blank', 'noopener,noreferrer')
      return true
    },
  }
}
