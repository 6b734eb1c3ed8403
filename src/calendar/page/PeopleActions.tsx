import { Save, UserRoundPlus, UserRoundX } from 'lucide-react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { useDialogs } from '../../ui/dialogs.tsx'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { useCalendar } from './calendarContext.ts'
import { SaveCalendarViewDialog } from './SaveCalendarViewDialog.tsx'
import { useSavedViews } from './savedViews.ts'

interface Props {
  onAdd: () => void
  /** Also what is saved already can be saved again, under another name. */
  canSaveAgain?: boolean
}

/** Adds people, leaves only the user himself, and saves who is shown. */
export function PeopleActions({ onAdd, canSaveAgain }: Props) {
  const t = useT()
  const me = useUser()?.benutzerCode
  const { change } = useCalendar()
  const { views, active, create } = useSavedViews()
  const { open, close } = useDialogs()
  const save = () => {
    const { id } = open(SaveCalendarViewDialog, {
      options: views.map(({ name }) => name),
      onClose: () => close(id),
      onConfirm: (name: string) => {
        close(id)
        void create(name)
      },
    })
  }
  return (
    <>
      <IconButtonWithTooltip
        icon={<UserRoundPlus size={20} />}
        tooltip={t('USER_PICKER.ADD_USER')}
        aria-haspopup="dialog"
        onClick={onAdd}
      />
      <IconButtonWithTooltip
        icon={<UserRoundX size={20} />}
        tooltip={t('USER_PICKER.CLEAR_SELECTION')}
        onClick={() => change({ userIds: me ? [me] : [], focusedUserIds: [] })}
      />
      <IconButtonWithTooltip
        icon={<Save size={20} />}
        tooltip={t('USER_PICKER.SAVE_COLLECTION')}
        disabled={!!active && !canSaveAgain}
        disableReason={t('USER_PICKER.COLLECTION_ALREADY_SAVED')}
        aria-haspopup="dialog"
        onClick={save}
      />
    </>
  )
}
