import type { ReactNode } from 'react'
import text from '../look/text.module.css'
import { useThemeMode } from '../look/theme.tsx'
import { Buttons } from './Buttons.tsx'
import { ChoiceSpecimens } from './Choices.tsx'
import { Colours } from './Colours.tsx'
import { Fields } from './Fields.tsx'
import { Finding } from './Finding.tsx'
import { Floating } from './Floating.tsx'
import { ManyFields } from './ManyFields.tsx'
import { Pieces } from './Pieces.tsx'
import css from './Specimen.module.css'
import { Stack } from './Stack.tsx'
import { Texts } from './Texts.tsx'
import { Values } from './Values.tsx'

const groups = {
  Felder: Fields,
  'Datum, Zeit, Zahl': Values,
  'Formatierte Texte': Texts,
  'Suchen und Finden': Finding,
  Schaltflächen: Buttons,
  Auswahl: ChoiceSpecimens,
  Schwebendes: Floating,
  Gliederung: Pieces,
}

export function Specimen() {
  const { value, set } = useThemeMode()
  return (
    <main className={css.page}>
      <header className={css.head}>
        <h1 className={text.heading3}>Bausteine</h1>
        <button type="button" className={text.link} onClick={() => set(value === 'dark' ? 'light' : 'dark')}>
          {value === 'dark' ? 'Hell' : 'Dunkel'}
        </button>
      </header>
      {Object.entries(groups).map(([title, Group]) => (
        <Section key={title} title={title}>
          <Group />
        </Section>
      ))}
      <Section title="Ansichten übereinander">
        <Stack />
      </Section>
      <Section title="Farben" wide>
        <Colours />
      </Section>
      <Section title="Geschwindigkeit" wide>
        <ManyFields />
      </Section>
    </main>
  )
}

function Section({ title, wide, children }: { title: string; wide?: boolean; children: ReactNode }) {
  return (
    <section className={wide ? css.wide : undefined} aria-label={title}>
      <h2 className={`${css.title} ${text.caption} ${text.second}`}>{title}</h2>
      {children}
    </section>
  )
}
