import { useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../../core/user.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useMask } from '../../masks/mask.tsx'
import { webPicturesIn } from '../../ui/richText/webPictures.ts'

/**
 * The pictures of the company's own templates and signatures, such as its logo. They load while the user writes,
 * because they reveal nothing to strangers.
 */
export function useOwnPictures() {
  const { baseUrl = '' } = useUser() ?? {}
  const { isCreateMode, data = {} } = useMask()
  const [template, signature] = useWatch({ name: ['emailTemplate', 'emailSignature'] })
  // A draft does not store its template and signature.
  const isNeeded = !isCreateMode && /https?:/i.test(data.bodyHtml ?? '')
  const texts = { id: null, body: null } as const
  const { data: signatures } = useDataProvider({ entity: 'eMailSignature', data: texts }, !isNeeded)
  const { data: templates } = useDataProvider({ entity: 'eMailTemplate', data: texts }, !isNeeded)
  const own = [template, signature, ...signatures, ...templates].map((text) => text?.body ?? '').join('')
  return useMemo(() => webPicturesIn(own, baseUrl), [own, baseUrl])
}
