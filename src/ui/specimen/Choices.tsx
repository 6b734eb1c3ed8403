import { useState } from 'react'
import { Checkbox } from '../fields/Checkbox.tsx'
import { LabeledCheckbox } from '../fields/LabeledCheckbox.tsx'
import { CheckList } from '../lists/CheckList.tsx'
import { Chip, ChipList } from '../look/Chip.tsx'
import { Indicator } from '../look/Indicator.tsx'
import css from './Specimen.module.css'

const groups = ['Handwerk', 'Industrie', 'Öffentliche Auftraggeber'].map((name, id) => ({ id, name }))

export function ChoiceSpecimens() {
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
      <CheckList all={groups} value={chosen} onChange={setChosen} />
      <ChipList>
        <Chip label="Messekontakt" />
        <Chip label="Gesperrt" disabled handleDelete={() => {}} />
        <Chip label="Wartungsvertrag / Gold" maxWidth={18} handleDelete={() => {}} />
        <Chip label="Gewählt" color="primary" handleDelete={() => {}} />
        <Indicator value={12} />
        <Indicator value={3} variant="secondary" />
      </ChipList>
    </>
  )
}
