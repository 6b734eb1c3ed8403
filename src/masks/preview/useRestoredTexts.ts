import { useEffect, useEffectEvent } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { plainText } from '../../lib/plainText.ts'
import type { FormValues } from '../record/values.ts'
import type { useEditorPlace } from '../saving/useRecordEditor.ts'
import { pick } from '../saving/versions.ts'

/**
 * Saves the texts of a preview that were still waiting when the browser closed. If a colleague has changed a field since,
 * it only shows the text.
 */
export function useRestoredTexts(
  { get, keep, texts }: Pick<ReturnType<typeof useEditorPlace>, 'get' | 'keep' | 'texts'>,
  form: Pick<UseFormReturn<FormValues>, 'setValues'>,
  stored: FormValues,
  save: () => Promise<void>,
) {
  const restore = useEffectEvent(() => {
    const { typed, before } = texts.get() ?? {}
    // If the browser has not closed, the editor still has them.
    if (!typed || !before || get()) return
    keep(undefined)
    const isFree = (name: string) => isEqual(stored[name], before[name])
    const replaced = Object.keys(typed).filter((name) => !isFree(name) && stored[name] !== typed[name])
    if (replaced.length > 0) {
      const text = [t('MASK.RECORD_CHANGED'), ...replaced.map((name) => plainText(typed[name]))].join(' | ')
      notify({ text, variant: 'error', autoHideDuration: null })
    }
    form.setValues(pick(typed, isFree))
    void save()
  })
  useEffect(() => restore(), [])
}
