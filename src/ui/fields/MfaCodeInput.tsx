import { type ComponentProps, useState } from 'react'
import styles from './MfaCodeInput.module.css'

/** A single input drawn as a row of cells, so that pasting and the keyboard's suggestion of the code work. */
export function MfaCodeInput({ length, onChange, ...input }: ComponentProps<'input'> & { length: number }) {
  const [code, setCode] = useState('')
  return (
    <div className={styles.code}>
      {Array.from({ length }, (_, i) => (
        <span key={i} data-current={i === Math.min(code.length, length - 1) || undefined} aria-hidden="true">
          {code[i]}
        </span>
      ))}
      <input
        inputMode="numeric"
        autoComplete="one-time-code"
        {...input}
        value={code}
        onChange={(event) => {
          // Mails and apps show the code in groups, so a pasted one can contain spaces.
          event.target.value = event.target.value.replace(/\s/g, '').slice(0, length)
          setCode(event.target.value)
          onChange?.(event)
        }}
      />
    </div>
  )
}
