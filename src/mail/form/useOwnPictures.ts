import { useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../../core/user.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useMask } from '../../masks/mask.tsx'
import { webPicturesIn } from '../../ui/richText/webPictures.ts'
import { signatureIn } from '../templater/emailText.ts'
import { useLastTemplate } from '../templater/useLastTemplate.ts'

const fields = { id: null, body: null } as const
const bodies = (texts: readonly ({ body?: string | null } | null | undefined)[]) =>
  texts.map((text) => text?.body ?? '').join('')

/**
 * The pictures of the template and the signature of a mail, such as the company's logo. They load while the user
 * writes, because they reveal nothing to strangers.
 */
export function useOwnPictures() {
  const { baseUrl = '' } = useUser() ?? {}
  const chosen = bodies(useWatch({ name: ['emailTemplate', 'emailSignature'] }))
  const draft = useTextsOfDraft()
  return useMemo(() => {
    const known = webPicturesIn(draft.signatures, baseUrl)
    // Anybody can write a text that looks like a signature.
    const signed = [...webPicturesIn(draft.signed, baseUrl)].filter((address) => known.has(address))
    return new Set([...webPicturesIn(chosen + draft.template, baseUrl), ...signed])
  }, [chosen, draft.signed, draft.signatures, draft.template, baseUrl])
}

/** A draft does not store which template and signature it contains. */
function useTextsOfDraft() {
  const mask = useMask()
  const { isCreateMode, data = {} } = mask
  const { value: last } = useLastTemplate(mask, data)
  const text: string = isCreateMode ? '' : (data.bodyHtml ?? '')
  const signed = useMemo(() => signatureIn(text), [text])
  const hasPictures = (html: string) => /https?:/i.test(html)
  const { data: signatures } = useDataProvider({ entity: 'eMailSignature', data: fields, skip: !hasPictures(signed) })
  const { data: templates } = useDataProvider({
    entity: 'eMailTemplate',
    data: fields,
    filter: [{ id: { $eq: last?.id } }],
    skip: !last || !hasPictures(text),
  })
  return { signed, signatures: bodies(signatures), template: bodies(templates) }
}
