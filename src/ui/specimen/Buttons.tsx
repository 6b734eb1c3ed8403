import { Plus, Save } from 'lucide-react'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import button from '../buttons/button.module.css'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ColumnsButton, RemoveButton } from '../buttons/iconButtons.tsx'
import { TooltipActionButton } from '../buttons/TooltipActionButton.tsx'
import { VerticalActionButton } from '../buttons/VerticalActionButton.tsx'
import { EditIcon } from '../look/icons.tsx'
import css from './Specimen.module.css'

export function Buttons() {
  return (
    <div className={css.row}>
      <button type="button" className={button.primary}>
        <Save size={20} aria-hidden />
        Speichern
      </button>
      <button type="button" className={button.primary} disabled>
        <Save size={20} aria-hidden />
        Speichern
      </button>
      <BaseActionButton title="Jetzt speichern" />
      <BaseActionButton icon={<Plus size={20} aria-hidden />} title="Neu" horizontalPadding="s" />
      <BaseActionButton title="Löschen" color="error" />
      <BaseActionButton title="Gesperrt" disabled />
      <BaseActionButton title="Zum Kunden" href="/customers" />
      <ColumnsButton />
      <RemoveButton />
      <RemoveButton disabled />
      <IconButtonWithTooltip icon={<EditIcon size={20} />} tooltip="Bearbeiten" size="large" />
      <TooltipActionButton title="Abteilung anlegen" disabled disableReason="Erst den Kunden speichern" />
      <VerticalActionButton title="Vorschau" icon={<EditIcon size={16} />} />
    </div>
  )
}
