import { Highlighter } from 'lucide-react'
import { useObjectLocks } from '../../data/locks.tsx'
import { useMostAtOnce } from '../../data/permissions.ts'
import { useT } from '../../i18n/texts.ts'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useMayEdit } from '../mask.tsx'
import css from './preview.module.css'

type Ids = readonly (number | string)[]

interface Props {
  ids: Ids
  /** The number of selected records, which can be higher than that of the loaded ones. */
  selected: number
}

/** Shows who is editing one of the records. Otherwise explains how to edit several together, or that they are too many. */
export function PreviewEditBanner({ ids, selected }: Props) {
  const t = useT()
  const holder = useHolder(ids)
  const mayEdit = useMayEdit()
  const limit = useMostAtOnce()
  if (holder)
    return (
      <div className={css.banner}>
        <UserAvatar userId={holder.id} locked />
        <p>
          <b>{holder.displayName}</b> {t(ids.length > 1 ? 'MASK.LOCKED_PREVIEW_OF_SEVERAL' : 'MASK.LOCKED_PREVIEW')}
        </p>
      </div>
    )
  if (ids.length < 2 || !mayEdit) return null
  return (
    <p className={css.banner}>
      <Highlighter size={20} aria-hidden />
      {selected > limit ? t('ALERTS.EDIT.MAX_WARNING', { count: limit }) : t('MASK.EDIT_MESSAGE')}
    </p>
  )
}

/**
 * Who is editing one of the records: a colleague, or the user in another tab. Uses the locks that the list has already
 * loaded.
 */
export function useHolder(ids: Ids) {
  const { isLocked } = useObjectLocks(true)
  return ids.map((id) => isLocked(id).lockedBy).find(Boolean)
}
