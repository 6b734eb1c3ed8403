import { Check } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useT } from '../../../i18n/texts.ts'
import { useMayEdit } from '../../../masks/mask.tsx'
import { IconButtonWithTooltip } from '../../../ui/buttons/IconButtonWithTooltip.tsx'
import { EditIcon } from '../../../ui/look/icons.tsx'
import { useDocumentLock } from '../DocumentFrame.tsx'
import css from './paper.module.css'

interface Props {
  /** The fields that replace the printed text. */
  edit: ReactNode
  children: ReactNode
}

/** Shows printed text until the user clicks the pencil beside it. */
export function Editable({ edit, children }: Props) {
  const t = useT()
  const mayEdit = useMayEdit()
  const isReadOnly = useDocumentLock().isReadOnly || !mayEdit
  const [isChosen, setChosen] = useState(false)
  const isEditing = isChosen && !isReadOnly
  return (
    <div className={css.editable} data-editing={isEditing || undefined}>
      {!isReadOnly && (
        <IconButtonWithTooltip
          className={css.pencil}
          icon={isEditing ? <Check size={20} /> : <EditIcon size={20} />}
          tooltip={t(isEditing ? 'COMMON.DONE' : 'COMMON.EDIT')}
          aria-pressed={isEditing}
          onClick={() => setChosen(!isEditing)}
        />
      )}
      {isEditing ? edit : children}
    </div>
  )
}
