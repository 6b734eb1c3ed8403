import { LabeledInput } from '../fields/LabeledInput.tsx'
import { CollapsibleSection } from '../look/CollapsibleSection.tsx'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { Banderole } from '../waiting/Banderole.tsx'
import css from './Specimen.module.css'

export function Pieces() {
  return (
    <div className={css.sheet}>
      <Banderole visible text="Der Datensatz ist gesperrt" onClose={() => {}} />
      <CollapsibleSection title="Kommunikation" defaultOpen>
        <LabeledInput label="Telefon" />
      </CollapsibleSection>
      <CollapsibleSection title="Postfach">
        <LabeledInput label="Postfach" />
      </CollapsibleSection>
      <CollapsibleSection title="Texte" withToggleButton={false} defaultOpen>
        Ohne Pfeil
      </CollapsibleSection>
      <TitledDivider title="Kategorien" horizontalPadding />
    </div>
  )
}
