import { useObjectLock } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { useMask, useMayEdit } from '../mask.tsx'
import { MaskBanner } from './MaskBanner.tsx'

/** Shows the first reason why the record cannot be edited. */
export function MaskStatusBanner() {
  const t = useT()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  const { locked, user, lockReason } = useObjectLock()

  if (!mayEdit) return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={t('COMMON.NO_EDIT_RIGHT')} />
  if (locked) {
    const holder = user && t('MASK.MASK_OPENED_BY', { userName: user.displayName })
    return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={lockReason ?? holder ?? undefined} />
  }
  return wip ? <MaskBanner title={t('MASK.WIP_WARNING')} /> : null
}

/** For settings pages that only administrators may change. */
export function EditingNotPossibleNotice() {
  const t = useT()
  return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={t('MASK.CONTACT_YOUR_ADMIN')} />
}
