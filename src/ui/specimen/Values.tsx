import { useState } from 'react'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { DateInput } from '../fields/DateInput.tsx'
import { DateTimeInput } from '../fields/DateTimeInput.tsx'
import { NumberInput } from '../fields/NumberInput.tsx'
import { TimeInput } from '../fields/TimeInput.tsx'
import { Dialog, DialogContent } from '../layers/Dialog.tsx'
import css from './Specimen.module.css'

export function Values() {
  const [date, setDate] = useState('15.03.2024')
  const [time, setTime] = useState('08:30')
  const [moving, setMoving] = useState(false)
  const [price, setPrice] = useState<number | null>(1234.5)
  return (
    <>
      <div className={css.pair}>
        <DateInput label="Datum" value={date} onChange={(event) => setDate(event.target.value)} />
        <TimeInput label="Uhrzeit" value={time} onChange={(event) => setTime(event.target.value)} />
        <DateInput label="Gesperrtes Datum" value="24.12.2024" disabled />
        <NumberInput label="Preis" unit="€" value={price} onChange={setPrice} minimumFractionDigits={2} />
      </div>
      <br />
      <DateTimeInput name="due" defaultValue="2024-03-15T10:30" />
      <br />
      <DateTimeInput name="begin" required error="Pflichtfeld." />
      <br />
      <BaseActionButton title="Termin verschieben" onClick={() => setMoving(true)} />
      <Dialog open={moving} title="Termin verschieben" onClose={() => setMoving(false)}>
        <DialogContent>
          <DateTimeInput name="moved" dateLabel="Neuer Tag" defaultValue="2024-03-15T10:30" />
        </DialogContent>
      </Dialog>
    </>
  )
}
