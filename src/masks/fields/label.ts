import { type TextKey, useT } from '../../i18n/texts.ts'

/** What a field is called: one of the system's texts, or a company's own words. */
export type Label = TextKey | { text: string }

export function useLabel(label: Label) {
  const t = useT()
  return typeof label === 'string' ? t(label) : label.text
}
