import { useCallback } from 'react'
import { notify } from '../../core/notify.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { EntityType } from '../../model/index.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { BomDialog } from './BomDialog.tsx'
import { type BomStyle, entryOf } from './bom.ts'

/** The position that a chosen article becomes. */
type ArticleEntry = { positionKind: 'STANDARD' } | { positionKind: 'STUECKLISTE'; bomStyle: BomStyle }

/** In ms. The message is long: it asks the user to have a setting changed. */
const READING_TIME = 10_000

/**
 * Returns a function that decides how an article, loaded with the `articlePositionFields`, is added to a document of
 * this kind. It asks for the style of a bill of materials if necessary, and answers undefined when nothing is to be
 * added.
 */
export function useArticleEntry(entity: EntityType) {
  const { open, close } = useDialogs()
  const last = useLatest(useSetting(SettingsCatalogue.lastBomVariant(entity)))

  return useCallback(
    async (article: AnyRecord): Promise<ArticleEntry | undefined> => {
      const entry = entryOf(article, entity, last.current.value)
      if (entry === 'asIs') return { positionKind: 'STANDARD' }
      if (entry === 'refused') {
        notify({ text: t('MASK.BILL_OF_MATERIALS_ERROR_5_6'), variant: 'error', autoHideDuration: READING_TIME })
        return undefined
      }
      if (entry !== 'ask') return { positionKind: 'STUECKLISTE', bomStyle: entry }
      return new Promise((resolve) => {
        const answer = (entry?: ArticleEntry) => {
          resolve(entry)
          close(id)
        }
        const { id } = open(BomDialog, {
          entity,
          lastStyle: last.current.value?.variant,
          onInsert: (choice) => {
            void last.current.set({ articleId: Number(article.id), ...choice })
            answer({ positionKind: 'STUECKLISTE', bomStyle: choice.variant })
          },
          onClose: () => answer(),
        })
      })
    },
    [entity, last, open, close],
  )
}
