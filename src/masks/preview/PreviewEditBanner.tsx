import { Highlighter } from 'lucide-react'
import { useUser } from '../../core/user.tsx'
import { useObjectLocks } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useMayEdit } from '../mask.tsx'
import css from './preview.module.css'

type Ids = readonly (number | string)[]

/** Who else works on one of the records; else, for several of them, what a click does. */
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

/** Who else holds one of the records: the list around knows it before anybody asks for them. */
export function useHolder(ids: Ids) {
  const me = useUser()?.benutzerCode
  const { isLocked } = useObjectLocks(true)
  return ids.map((id) => isLocked(id).lockedBy).find((holder) => holder && holder.id !== me)
}
