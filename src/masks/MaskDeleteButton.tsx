import MenuItem, { type MenuItemProps } from '@mui/material/MenuItem'
import { useT } from '../i18n/texts.ts'
import { DeleteIcon } from '../ui/icons.tsx'
import { Tooltip } from '../ui/Tooltip.tsx'
import { useMaskRights } from './mask.tsx'

/** The entry of a form's menu that deletes its record. */
export function MaskDeleteButton(props: MenuItemProps) {
  const t = useT()
  const mayDelete = useMaskRights().delete
  return (
    <Tooltip title={mayDelete ? undefined : t('RIGHTS.MISSING')} activateForDisabled>
      <MenuItem {...props}>
        <DeleteIcon size={20} />
        {t('MASK.REMOVE')}
      </MenuItem>
    </Tooltip>
  )
}
