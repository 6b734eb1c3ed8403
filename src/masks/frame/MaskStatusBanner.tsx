import { use, useEffect } from 'react'
import { useObjectLock } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { useMask, useMayEdit } from '../mask.tsx'
import { RecordEditorContext } from '../saving/useRecordEditor.ts'
import { MaskBanner } from './MaskBanner.tsx'

/** Shows the first reason why the record cannot be edited. */
export function MaskStatusBanner() {
  const t = useT()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  const { locked, user, lockReason } = useObjectLock()
  const holder = user && t('MASK.MASK_OPENED_BY', { userName: user.displayName })
  const reason = locked ? (lockReason ?? holder ?? undefined) : undefined
  const editor = use(RecordEditorContext)
  // The user may have typed before the record was locked.
  useEffect(() => {
    if (!reason) return
    editor?.hold(reason)
    return () => editor?.hold()
  }, [reason, editor])

  if (!mayEdit) return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={t('COMMON.NO_EDIT_RIGHT')} />
  if (locked) return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={reason} />
  return wip ? <MaskBanner title={t('MASK.WIP_WARNING')} /> : null
}

/** For settings pages that only administrators may change. */
export function EditingNotPossibleNotice() {
  const t = useT()
  return <MaskBanner title={t('MASK.EDITING_NOT_POSSIBLE')} text={t('MASK.CONTACT_YOUR_ADMIN')} />
}
