/*
 * Shows the preview image of a signature record and renders nothing as long as there is no object
 * URL for it.
 */
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'

export function SignaturePicture({ signature }: { signature: AnyRecord }) {
  const t = useT()
  const address = useAuthenticatedObjectUrl(signature.fileInfos?.previewUrl)
  return address ? <img src={address} alt={t('COMMON.SIGNATURE')} /> : null
}
