import { useState } from 'react'
import { Link } from 'react-router'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { LabeledInput } from '../fields/LabeledInput.tsx'
import text from '../look/text.module.css'
import { useOpenOverlay } from '../stack/openOverlay.tsx'
import { useHistoryStack } from '../stack/StackProvider.tsx'
import css from './Specimen.module.css'

export function Stack() {
  const openOverlay = useOpenOverlay()
  return (
    <div className={css.row}>
      <BaseActionButton
        title="Formular öffnen"
        onClick={() =>
          openOverlay({ title: 'Kunde', subTitle: 'Antriebstechnik Bößenecker\nSchwabach', view: <View /> })
        }
      />
      <BaseActionButton
        title="Einstellungen öffnen"
        onClick={() => openOverlay({ title: 'Einstellungen', view: <View />, width: 'settings' })}
      />
    </div>
  )
}

/** Asks before leaving as soon as the user has typed something. */
function View() {
  const { go, goBack, close, currentStackIndex, setObjectionListener, confirm } = useHistoryStack()
  const [typed, setTyped] = useState('')
  return (
    <div className={css.form}>
      <LabeledInput
        label="Name"
        value={typed}
        onChange={(event) => {
          setTyped(event.target.value)
          setObjectionListener(event.target.value ? () => confirm() : null)
        }}
      />
      <div className={css.row}>
        <BaseActionButton
          title="Noch eine Ansicht"
          onClick={() => void go({ title: `Ansprechpartner ${currentStackIndex + 1}`, view: <View /> })}
        />
        <BaseActionButton title="Zurück zur ersten" onClick={() => void goBack(0)} />
        <BaseActionButton title="Schließen" onClick={() => void close()} />
        <Link className={text.link} to="/src/ui/specimen/elsewhere">
          Woanders hin
        </Link>
      </div>
    </div>
  )
}
