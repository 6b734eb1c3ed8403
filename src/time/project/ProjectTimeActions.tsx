import { Copy } from 'lucide-react'
import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { toServerCustomFields } from '../../masks/fields/customFields.ts'
import { MaskDeleteButton } from '../../masks/frame/MaskDeleteButton.tsx'
import { MoreActionsMenu, SettingsMenuItem } from '../../masks/frame/MoreActionsMenu.tsx'
import { useMaskDeleteHandler } from '../../masks/frame/useMaskDeleteHandler.ts'
import { useMask, useMaskRights } from '../../masks/mask.tsx'
import { useIsDirty } from '../../masks/saving/useIsDirty.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import { ProjectTimeSettingsPage } from './settings/ProjectTimeSettingsPage.tsx'

/** Adds a copy button, because users often book the same work again. */
export function ProjectTimeActions({ children }: { children: ReactNode }) {
  const { isEditMode } = useMask()
  return (
    <>
      {isEditMode && <CopyButton />}
      {children}
    </>
  )
}

/** The fields that are copied. Times are not: the copy starts after the last entry of today. */
const copied = [
  'projectProcess',
  'project',
  'customer',
  'ticket',
  'contract',
  'activityArticle',
  'position',
  'comment',
  'user',
]

function CopyButton() {
  const t = useT()
  const { data = {} } = useMask()
  const mayCreate = useMaskRights().create
  const isDirty = useIsDirty()
  const { confirm, setObjectionListener, close } = useHistoryStack()
  const openMask = useMaskModal()
  const copy = async () => {
    if (isDirty && !(await confirm(t('ALERTS.UNSAVED_CHANGES')))) return
    setObjectionListener(null)
    void close()
    openMask({
      entity: 'timeTracking',
      presets: {
        ...Object.fromEntries(copied.map((name) => [name, data[name]])),
        timeTrackingKind: data.timeTrackingKind === 'VON_BIS' ? 'VON_BIS' : 'ANZAHL',
        users: [data.user],
        customFieldList: toServerCustomFields(data).customFieldList,
      },
      params: { userId: String(data.user.id) },
      analyticsEntryPoint: 'TimeTrackingCopy',
    })
  }
  return (
    <IconButtonWithTooltip
      size="large"
      icon={<Copy size={20} strokeWidth={1.75} aria-hidden />}
      tooltip={t('COMMON.COPY_CREATE')}
      disabled={!mayCreate}
      disableReason={t('RIGHTS.MISSING')}
      onClick={() => void copy()}
    />
  )
}

export function ProjectTimeMenu() {
  const mask = useMask()
  const remove = useMaskDeleteHandler(mask)
  const mayDelete = useMaskRights().delete
  return (
    <MoreActionsMenu>
      <SettingsMenuItem width="settings" view={<ProjectTimeSettingsPage entryPoint="ProjectTimeMask" />} />
      {mask.isEditMode && <MaskDeleteButton disabled={!mayDelete} onClick={() => void remove()} />}
    </MoreActionsMenu>
  )
}
