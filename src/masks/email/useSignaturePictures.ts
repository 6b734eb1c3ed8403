import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { webPicturesIn } from '../../ui/richText/webPictures.ts'

interface Signature {
  id?: number | string | null
  body?: string | null
}

/**
 * The pictures from the web in the user's own signature, such as the company's logo, which are always shown. Empty for
 * other signatures: a colleague can have pasted anything into them.
 */
export function useSignaturePictures(signature: Signature | null | undefined) {
  const { baseUrl = '' } = useUser() ?? {}
  const { value: own } = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  const body = (own && String(own.id) === String(signature?.id) && signature?.body) || ''
  return useMemo(() => webPicturesIn(body, baseUrl), [body, baseUrl])
}
