import { Save, UserRoundPlus, UserRoundX } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { usePeopleChoice } from './shownPeople.ts'

interface Props {
  onAdd: () => void
  /** Allows saving an already saved choice under another name. */
  canSaveAgain?: boolean
}

/** Buttons that add people, reset the choice to the user, and save it. */
export function PeopleActions({ onAdd, canSaveAgain }: Props) {
  const t = useT()
  const { clear, save, isSaved } = usePeopleChoice()
  return (
    <>
      <IconButtonWithTooltip
        quiet
        icon={<UserRoundPlus size={20} />}
        tooltip={t('USER_PICKER.ADD_USER')}
        aria-haspopup="dialog"
        onClick={onAdd}
      />
      <IconButtonWithTooltip
        quiet
        icon={<UserRoundX size={20} />}
        tooltip={t('USER_PICKER.CLEAR_SELECTION')}
        onClick={clear}
      />
      <IconButtonWithTooltip
        quiet
        icon={<Save size={20} />}
        tooltip={t('USER_PICKER.SAVE_COLLECTION')}
        disabled={!save || (isSaved && !canSaveAgain)}
        disableReason={isSaved ? t('USER_PICKER.COLLECTION_ALREADY_SAVED') : undefined}
        aria-haspopup="dialog"
        onClick={save}
      />
    </>
  )
}
