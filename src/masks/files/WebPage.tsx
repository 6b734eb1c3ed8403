import { webAddress } from '../../lib/webAddress.ts'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { WEB_PAGE } from '../../ui/files/FileViewer.tsx'

/** The address of the web page that a document or letter without a file refers to. */
export const webPageOf = ({ filePath }: { filePath?: string | null }) =>
  /^(https?:|ftp:|www\.)/i.test(filePath ?? '') ? webAddress(filePath) : undefined

export const WebPage = ({ address, canOpenElsewhere }: { address: string; canOpenElsewhere: boolean }) => (
  <FileFrame
    file={{ name: address, url: address, mimeType: WEB_PAGE, externalUrl: canOpenElsewhere ? address : undefined }}
  />
)
