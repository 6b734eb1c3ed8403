import { webAddress } from '../../lib/webAddress.ts'
import type { TableRecord } from '../../tables/columns.ts'

/** A double click opens the file itself if the file service provides an address. Folders have no file. */
export function useOpenOnDoubleClick([selected]: readonly TableRecord[]) {
  return {
    onRowDoubleClick: () => {
      const address = webAddress(selected?.fileInfos?.fileServiceProviderInfos?.fspUrl)
      if (!address || selected?.childDocuments?.length > 0) return false
      window.open(address, '_blank', 'noopener,noreferrer')
      return true
    },
  }
}
