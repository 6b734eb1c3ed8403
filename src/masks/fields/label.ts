import { type TextKey, useT } from '../../i18n/texts.ts'

/** The label of a field: a text key, or a text that the company has defined. */
export type Label = TextKey | { text: string }

export function useLabel(label: Label) {
  const t = useT()
  return typeof label === 'string' ? t(label) : label.text
}
