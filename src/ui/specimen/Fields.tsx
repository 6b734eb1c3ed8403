import { Phone } from 'lucide-react'
import { useState } from 'react'
import { AmountInput } from '../fields/AmountInput.tsx'
import { InputGroup, InputGroupItem } from '../fields/InputGroup.tsx'
import { LabeledInput } from '../fields/LabeledInput.tsx'
import { PickerTargetButton } from '../fields/PickerTargetButton.tsx'
import { UnitInput } from '../fields/UnitInput.tsx'
import { Chip } from '../look/Chip.tsx'
import { ChevronDownIcon } from '../look/icons.tsx'
import css from './Specimen.module.css'

const call = [{ href: 'tel:091226410', title: 'Anrufen', IconComponent: Phone }]
const LONG = 'Antriebstechnik Bößenecker & Söhne Gesellschaft für Getriebe- und Fördertechnik mbH'

export function Fields() {
  const [town, setTown] = useState('Schwabach')
  const [amount, setAmount] = useState<number | null>(1234.56)
  const [tags, setTags] = useState(['Messekontakt', 'Newsletter', 'Wartung'])
  return (
    <div className={css.pair}>
      <LabeledInput label="Leer" />
      <LabeledInput label="Gefüllt" defaultValue="Schwabach" />
      <LabeledInput label="Pflichtfeld" required />
      <LabeledInput label="Mit Platzhalter" placeholder="z. B. 09122 6410" actions={call} />
      <LabeledInput label="Fehlerhaft" defaultValue="91" error="Ungültiger Wert." />
      <LabeledInput label="Nicht änderbar" value="10482" disabled />
      <UnitInput label="Mit Einheit" defaultValue="14" unit="Tage" />
      <AmountInput label="Betrag" value={amount} onChange={setAmount} unit="€" />
      <LabeledInput
        label="Zu leeren"
        value={town}
        onChange={(event) => setTown(event.target.value)}
        onClear={() => setTown('')}
      />
      <LabeledInput label="Zahl" type="number" defaultValue="7" />
      <LabeledInput label="Eine Beschriftung, die länger ist als das Feld" defaultValue={LONG} />
      <LabeledInput label="Unterstrichen" fieldStyle="underline" defaultValue="Schwabach" />
      <LabeledInput aria-label="Ohne Beschriftung" placeholder="Ohne Beschriftung" />
      <PickerTargetButton label="Auswahl" value="Maschinen- und Anlagenbau" onClear={() => {}} />
      <PickerTargetButton
        label="Leere Auswahl"
        required
        error="Pflichtfeld."
        iconRight={<ChevronDownIcon width={20} height={20} />}
      />
      <PickerTargetButton label="Gesperrte Auswahl" value="Deutsch" disabled />
      <PickerTargetButton
        label="Mehrere"
        multiline
        value={
          tags.length > 0 && (
            <span className={css.row} style={{ gap: '.5rem' }}>
              {tags.map((tag) => (
                <Chip key={tag} label={tag} handleDelete={() => setTags(tags.filter((other) => other !== tag))} />
              ))}
            </span>
          )
        }
      />
      <LabeledInput label="Wächst mit" multilineWithDynamicHeight defaultValue={LONG} />
      <InputGroup>
        <InputGroupItem>
          <LabeledInput label="Von" defaultValue="8:00" />
        </InputGroupItem>
        <InputGroupItem>
          <LabeledInput label="Bis" defaultValue="17:00" />
        </InputGroupItem>
      </InputGroup>
      <LabeledInput
        label="Notiz"
        multiline
        minRows={3}
        defaultValue={'Anlieferung werktags\n6:30 bis 14:00 Uhr\nTor 3\nHof'}
      />
    </div>
  )
}
