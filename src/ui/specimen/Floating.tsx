import ListItemIcon from '@mui/material/ListItemIcon'
import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { TextEditDialog } from '../fields/TextEditDialog.tsx'
import { AlertSheet } from '../layers/BottomSheet.tsx'
import { ContextMenu, ContextMenuDismissTrigger } from '../layers/ContextMenu.tsx'
import { useDeleteDialog } from '../layers/deleteDialog.ts'
import { useDialogs } from '../layers/dialogs.tsx'
import { Menu } from '../layers/Menu.tsx'
import { Tooltip } from '../layers/Tooltip.tsx'
import { DeleteIcon, EditIcon, SettingsIcon } from '../look/icons.tsx'
import { CopyErrorReferenceAction } from '../waiting/CopyErrorReferenceAction.tsx'
import css from './Specimen.module.css'

export function Floating() {
  const { alert } = useDialogs()
  const { showDeleteDialog } = useDeleteDialog()
  const [editing, setEditing] = useState(false)
  const [sheet, setSheet] = useState(false)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  return (
    <div className={css.row}>
      <BaseActionButton
        title="Rückfrage"
        onClick={async () => notify({ text: await showDeleteDialog({ type: 'confirm', ids: [1, 2, 3] }) })}
      />
      <BaseActionButton
        title="Hinweis"
        onClick={() => void alert({ title: 'Hinweis', description: 'Die neue Version steht bereit.' })}
      />
      <BaseActionButton title="Text ändern" onClick={() => setEditing(true)} />
      <TextEditDialog
        title="Notiz"
        value="Tor 3"
        open={editing}
        onClose={() => setEditing(false)}
        onConfirm={() => setEditing(false)}
      />
      <BaseActionButton title="Blatt" onClick={() => setSheet(true)} />
      <AlertSheet
        header="Berechtigungen erforderlich"
        body="Bitte erlauben Sie den Zugriff auf die Zwischenablage."
        open={sheet}
        cancel={() => setSheet(false)}
      />
      <BaseActionButton title="Menü" aria-haspopup="menu" onClick={(event) => setAnchor(event.currentTarget)} />
      <Menu anchorEl={anchor} open={!!anchor} onClose={() => setAnchor(null)}>
        {entries}
      </Menu>
      <BaseActionButton
        title="Meldungen"
        onClick={() => {
          notify({ text: 'Der Link wurde in die Zwischenablage kopiert', variant: 'success' })
          notify({ text: 'Die neue Version steht nach dem nächsten Laden bereit' })
          notify({
            text: 'Der Dienst ist zurzeit nicht erreichbar',
            variant: 'error',
            autoHideDuration: null,
            action: (key) => (
              <CopyErrorReferenceAction eventId="7f3c91" debugInfoData="7f3c91" onClose={() => closeNotice(key)} />
            ),
          })
        }}
      />
      <Tooltip title="Ganz lange Texte brechen im Hinweis um, damit man sie lesen kann, ohne den Kopf zu drehen.">
        <span>Hinweis am Zeiger</span>
      </Tooltip>
      <ContextMenu content={entries}>
        <span>Rechtsklick hier</span>
      </ContextMenu>
    </div>
  )
}

const entries = [
  { title: 'Bearbeiten', Icon: EditIcon },
  { title: 'Einstellungen', Icon: SettingsIcon },
  { title: 'Löschen', Icon: DeleteIcon, disabled: true },
].map(({ title, Icon, disabled }) => (
  <MenuItem key={title} disabled={disabled} className={ContextMenuDismissTrigger}>
    <ListItemIcon>
      <Icon size={20} />
    </ListItemIcon>
    {title}
  </MenuItem>
))
