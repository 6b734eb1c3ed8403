import { Highlighter } from 'lucide-react'
import { useUser } from '../../core/user.tsx'
import { useObjectLocks } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useMayEdit } from '../mask.tsx'
import css from './preview.module.css'

type Ids = readonly (number | string)[]

/** Shows which colleague is editing one of the records. Otherwise explains how to edit several records together. */
export function PreviewEditBanner({ ids }: { ids: Ids }) {
  const t = useT()
  const holder = useHolder(ids)
  const mayEdit = useMayEdit()
  if (holder)
    return (
      <div className={css.banner}>
        <UserAvatar userId={holder.id} locked />
        <p>
          <b>{holder.displayName}</b> {t('MASK.LOCKED_PREVIEW')}
        </p>
      </div>
    )
  if (ids.length < 2 || !mayEdit) return null
  return (
    <p className={css.banner}>
      <Highlighter size={20} aria-hidden />
      {t('MASK.EDIT_MESSAGE')}
    </p>
  )
}

/** The colleague who is editing one of the records. Uses the locks that the list has already loaded. */
export function useHolder(ids: Ids) {
  const me = useUser()?.benutzerCode
  const { isLocked } = useObjectLocks(true)
  return ids.map((id) => isLocked(id).lockedBy).find((holder) => holder && holder.id !== me)
}
