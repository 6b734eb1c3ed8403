import { useState } from 'react'
import { Checkbox } from '../Checkbox.tsx'
import { CheckList } from '../CheckList.tsx'
import { Chip, ChipList } from '../Chip.tsx'
import { Indicator } from '../Indicator.tsx'
import { LabeledCheckbox } from '../LabeledCheckbox.tsx'
import css from './Specimen.module.css'

const groups = ['Handwerk', 'Industrie', 'Öffentliche Auftraggeber'].map((name, id) => ({ id, name }))

export function Choices() {
  const [chosen, setChosen] = useState(groups.slice(1, 2))
  return (
    <>
      <div className={css.row}>
        <LabeledCheckbox label="Geschlossene ausblenden" defaultChecked fitContent />
        <LabeledCheckbox label="Aus" fitContent />
        <LabeledCheckbox label="Gesperrt" defaultChecked disabled fitContent />
        <Checkbox indeterminate aria-label="Einige" />
        <LabeledCheckbox control="radio" name="address" label="Firmenadresse" defaultChecked fitContent />
        <LabeledCheckbox control="radio" name="address" label="Privatadresse" caption="selten" fitContent />
      </div>
      <CheckList label="Gruppen" all={groups} value={chosen} onChange={setChosen} />
      <ChipList>
        <Chip label="Messekontakt" />
        <Chip label="Wartungsvertrag / Gold" maxWidth={18} handleDelete={() => {}} />
        <Chip label="Gesperrt" disabled handleDelete={() => {}} />
        <Chip label="Ort" caption="Schwabach" maxWidth={18} />
        <Chip label="Gewählt" color="primary" handleDelete={() => {}} />
        <Indicator value={12} />
        <Indicator value={3} variant="secondary" />
      </ChipList>
    </>
  )
}
