import { useUser } from '../../core/user.tsx'
import { useDownload } from '../../data/files.tsx'
import { tabAddress } from '../../data/tabAddress.ts'
import { webAddress } from '../../lib/webAddress.ts'
import type { TableRecord } from '../../tables/columns.ts'

/** A double click opens the file itself if the file service provides an address. Folders have no file. */
export function useOpenOnDoubleClick([selected]: readonly TableRecord[]) {
  const { baseUrl = '' } = useUser() ?? {}
  const download = useDownload()
  return {
    onRowDoubleClick: () => {
      const { fileServiceProviderInfos: service, fileEntityFilename: name } = selected?.fileInfos ?? {}
      const address = webAddress(service?.fspUrl)
      if (!address || selected?.childDocuments?.length > 0) return false
      const shown = tabAddress(service, baseUrl)
      if (shown) window.open(shown, '_blank', 'noopener,noreferrer')
      else void download(address, name ?? '')
      return true
    },
  }
}
