import { isEqual } from '../../lib/equal.ts'
import { NIL_UUID } from '../../lib/text.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { replaceSignature } from '../../ui/richText/emailHtml.ts'

/** The language of the template itself. What it says in others hangs below it, as templates of their own. */
export const MAIN_LANGUAGE_CODE = 0

/** What each language has for itself. */
export const versionFields = {
  id: null,
  languageCode: null,
  subject: null,
  body: null,
  signaturId: null,
  signature: { id: null, name: null, body: null },
} as const

/** A template in one more language begins empty, with the signature of the main one. */
export const newVersion = ({ signature }: FormValues, languageCode: number): FormValues => ({
  languageCode,
  subject: '',
  body: '',
  signature,
})

/** The languages that a template has besides the main one, in their order, as a text that changes only with them. */
export const languagesOf = ({ childs }: FormValues): string =>
  (childs as FormValues[]).map(({ languageCode }) => languageCode).join()

/** Where the fields of a language stand in the form; undefined while the template does not have it. */
export function pathOf(languages: string, languageCode: number) {
  if (languageCode === MAIN_LANGUAGE_CODE) return ''
  const place = languages.split(',').indexOf(String(languageCode))
  return place < 0 ? undefined : `childs.${place}.`
}

/** Older texts hold a copy of their signature; the one that is chosen stands below the text. */
export const withoutSignature = (body: string | null | undefined) =>
  body?.includes('signature') ? replaceSignature(body, '') : body

const shared = ['name', 'eMailTemplateKind', 'groupId'] as const

/** The other languages that a save has to send: those that have changed, or all when what they share has. */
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
