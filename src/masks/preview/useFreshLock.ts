import { useRef } from 'react'
import { notifyOnce } from '../../core/notify.ts'
import { announcementsMark } from '../../data/apiClient.tsx'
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
  const reading = useRef<{ at: number; announcements: object; answer: Promise<boolean> }>(undefined)

  /**
   * Returns false on failure. The answer is valid for as long as the lock is certain and the server announces deleted
   * records.
   */
  const readLocked = () => {
    const announcements = announcementsMark()
    const { current: last } = reading
    if (last && Date.now() - last.at <= CERTAIN && last.announcements === announcements) return last.answer
    reading.current = { at: Date.now(), announcements, answer: read().then(() => true, failed) }
    return reading.current.answer
  }
  const failed = () => {
    readAgain()
    return false
  }
  const readAgain = () => {
    reading.current = undefined
  }

  return {
    locked,
    isHeld: () => isHeld.current,
    /** `isKnown`: the user already knows that a colleague is editing one of the records. */
    take: (isKnown: boolean) => {
      if (isHeld.current) return
      isHeld.current = true
      readAgain()
      lock()
      // The list may not show a colleague's lock yet. Tells the user why the fields become read-only.
      void known(true).then(async (holder) => {
        if (holder?.locked && !isKnown)
          tellNotPossible(t('MASK.MASK_OPENED_BY', { userName: holder.user?.displayName ?? '' }))
        await settled()
        if (holder?.locked === false && isHeld.current) void readLocked()
      })
    },
    /** Returns who is editing the records, or undefined if the server does not answer. */
    holder: async () => {
      const holder = await known(true)
      return holder && (holder.locked || (await readLocked())) ? holder : undefined
    },
    /** Makes the next save read the records again. */
    readAgain,
    release: () => {
      isHeld.current = false
      readAgain()
      unlock()
    },
  }
}

/** In ms. The server keeps a lock for longer. */
const CERTAIN = 10_000

export const tellNotPossible = (reason: string) =>
  notifyOnce({ text: `${t('MASK.EDITING_NOT_POSSIBLE')} | ${reason}`, variant: 'info' })
