import { isEqual } from '../../lib/equal.ts'
import { NIL_UUID } from '../../lib/text.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { replaceSignature } from '../../ui/richText/emailHtml.ts'

/** The language of the template itself. Other languages are stored as templates below it. */
export const MAIN_LANGUAGE_CODE = 0

/** The fields that each language has separately. */
export const versionFields = {
  id: null,
  languageCode: null,
  subject: null,
  body: null,
  signaturId: null,
  signature: { id: null, name: null, body: null },
} as const

/** A new language starts empty, but with the signature of the main one. */
export const newVersion = ({ signature }: FormValues, languageCode: number): FormValues => ({
  languageCode,
  subject: '',
  body: '',
  signature,
})

/** The codes of the other languages, in order. A text, so that components only update when it changes. */
export const languagesOf = ({ childs }: FormValues): string =>
  (childs as FormValues[]).map(({ languageCode }) => languageCode).join()

/** The prefix of a language's form fields; undefined if the template does not have the language. */
export function pathOf(languages: string, languageCode: number) {
  if (languageCode === MAIN_LANGUAGE_CODE) return ''
  const place = languages.split(',').indexOf(String(languageCode))
  return place < 0 ? undefined : `childs.${place}.`
}

/** Removes the copy of the signature from older texts, because the selected one is shown below the text. */
export const withoutSignature = (body: string | null | undefined) =>
  body?.includes('signature') ? replaceSignature(body, '') : body

const shared = ['name', 'eMailTemplateKind', 'groupId'] as const

/** The other languages that a save must send: the changed ones, or all if a shared field has changed. */
export function changedVersions(values: FormValues, stored: FormValues): FormValues[] {
  const common = Object.fromEntries(shared.map((name) => [name, values[name]]))
  const isSharedChanged = shared.some((name) => values[name] !== stored[name])
  const known = (stored.childs ?? []) as FormValues[]
  const isChanged = (version: FormValues) => !known.some((one) => isEqual(one, version))
  return (values.childs as FormValues[])
    .filter((version) => isSharedChanged || isChanged(version))
    .map(({ signature, ...version }) => ({
      ...version,
      ...common,
      signaturId: signature?.id ?? NIL_UUID,
      parentId: stored.id,
    }))
}
