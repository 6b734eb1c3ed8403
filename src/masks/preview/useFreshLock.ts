import { useRef } from 'react'
import { notifyOnce } from '../../core/notify.ts'
import { useObjectLock } from '../../data/locks.tsx'
import { t } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'

interface Options {
  entity: EntityType
  ids: readonly (number | string)[]
  /**
   * Reads the locked records, because a colleague may have changed them just before. Rejects if the server does not
   * answer.
   */
  read: () => Promise<unknown>
  /** Resolves when the records are no longer being saved by this page. */
  settled: () => Promise<unknown>
}

/** Locks the records of a preview while the user edits them, and reads their newest version. */
export function useFreshLock({ entity, ids, read, settled }: Options) {
  const { lock, unlock, known, locked } = useObjectLock({ subEntityType: entity, subEntityIds: ids.map(String) })
  const isHeld = useRef(false)
  return {
    locked,
    isHeld: () => isHeld.current,
    /** `isKnown`: the user already knows that a colleague is editing one of the records. */
    take: (isKnown: boolean) => {
      if (isHeld.current) return
      isHeld.current = true
      lock()
      // The list may not show a colleague's lock yet. Tells the user why the fields become read-only.
      void known(true).then(async (holder) => {
        if (holder?.locked && !isKnown)
          tellNotPossible(t('MASK.MASK_OPENED_BY', { userName: holder.user?.displayName ?? '' }))
        await settled()
        if (holder?.locked === false && isHeld.current) await read().catch(() => {})
      })
    },
    /**
     * Returns who is editing the records. If nobody is, reads them again before they are saved. Returns undefined if the
     * server does not answer.
     */
    holder: async () => {
      const holder = await known(true)
      if (!holder || holder.locked) return holder
      return read().then(
        () => holder,
        () => undefined,
      )
    },
    release: () => {
      isHeld.current = false
      unlock()
    },
  }
}

export const tellNotPossible = (reason: string) =>
  notifyOnce({ text: `${t('MASK.EDITING_NOT_POSSIBLE')} | ${reason}`, variant: 'info' })
