import { type FileDisplayItem, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useT } from '../../i18n/texts.ts'
import { SettingsView } from '../../masks/frame/SettingsView.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { useInfoItemLabel } from './infoItemLabels.ts'
import { type InfoEntity, infoItemGroups } from './infoItems.ts'
import css from './infoPanel.module.css'

const titles = {
  customer: 'MASK.CUSTOMER_MASTER_DATA',
  supplier: 'MASK.SUPPLIER_MASTER_DATA',
  project: 'MASK.PROJECT_MASTER_DATA',
} as const

/** Chooses the facts that the panels of an entity show. Changes are saved at once. */
export function FileSettings({ entity }: { entity: InfoEntity }) {
  const t = useT()
  const hidesFormer = useSetting(SettingsCatalogue.fileHideLeftContacts())
  return (
    <SettingsView
      about={t(titles[entity])}
      personal={
        <>
          <CollapsibleSection defaultOpen title={t('FILE_CONTACTS.CONTACTS')}>
            <LabeledCheckbox
              label={t('FILE_CONTACTS.HIDE_RETIRED_CONTACTS')}
              checked={hidesFormer.value}
              onChange={({ target }) => void hidesFormer.set(target.checked)}
            />
          </CollapsibleSection>
          <CollapsibleSection defaultOpen title={t('MASK.FIELDS')}>
            <ShownFacts entity={entity} />
          </CollapsibleSection>
        </>
      }
    />
  )
}

function ShownFacts({ entity }: { entity: InfoEntity }) {
  const labelOf = useInfoItemLabel()
  const rights = useUser()?.benutzerRechte
  const shown = useSetting(SettingsCatalogue.fileSettings(entity))
  const needed: Partial<Record<FileDisplayItem, UserRight>> = {
    opportunities: UserRight.VerkaufschancenNutzen,
    subscriptionContract: UserRight.WartungsmodulNutzen,
    openDuePositions:
      entity === 'customer' ? UserRight.OffenePostenKundenEinsehen : UserRight.OffenePostenLieferantenEinsehen,
  }
  const isOffered = (item: FileDisplayItem) => {
    const right = needed[item]
    return right === undefined || hasUserRight(right, rights)
  }
  return infoItemGroups(entity)
    .map((items) => items.filter(isOffered))
    .filter((items) => items.length > 0)
    .map((items) => (
      <div key={items[0]} className={css.facts}>
        {items.map((item) => (
          <LabeledCheckbox
            key={item}
            label={labelOf(item)}
            checked={!!shown.value[item]}
            onChange={({ target }) => void shown.set({ ...shown.value, [item]: target.checked })}
          />
        ))}
      </div>
    ))
}
