import { useState } from 'react'
import { flushSync } from 'react-dom'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { LabeledInput } from '../fields/LabeledInput.tsx'
import css from './Specimen.module.css'

const COUNT = 200

/** Measures how long a page with many fields takes to draw. */
export function ManyFields() {
  const [shown, setShown] = useState(false)
  const [took, setTook] = useState<number>()
  const measure = () => {
    flushSync(() => setShown(false))
    const start = performance.now()
    flushSync(() => setShown(true))
    setTook(performance.now() - start)
  }
  return (
    <>
      <div className={css.row}>
        <BaseActionButton title={`${COUNT} Felder zeichnen`} onClick={measure} />
        <output>{took?.toFixed(1)}</output>
      </div>
      <div className={css.colours}>
        {shown &&
          Array.from({ length: COUNT }, (_, index) => <LabeledInput key={index} label={`Feld ${index}`} required />)}
      </div>
    </>
  )
}
