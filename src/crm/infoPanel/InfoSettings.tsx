import { useState } from 'react'
import { type FileDisplayItem, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import { SettingsIcon } from '../../ui/icons.tsx'
import { LabeledCheckbox } from '../../ui/LabeledCheckbox.tsx'
import { Popover } from '../../ui/Popover.tsx'
import { TitledDivider } from '../../ui/TitledDivider.tsx'
import { useInfoItemLabel } from './infoItemLabels.ts'
import { type InfoEntity, infoItemGroups } from './infoItems.ts'
import css from './infoPanel.module.css'

/** Lets the user choose which facts the panels of an entity show. Every change counts at once. */
export function InfoSettings({ entity }: { entity: InfoEntity }) {
  const t = useT()
  const [anchor, setAnchor] = useState<Element | null>(null)
  return (
    <>
      <IconButtonWithTooltip
        icon={<SettingsIcon size={20} />}
        tooltip={t('COMMON.FILE-SETTINGS')}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      />
      {anchor && (
        <Popover
          open
          anchorEl={anchor}
          onClose={() => setAnchor(null)}
          slotProps={{ paper: { className: css.settings, role: 'dialog', 'aria-label': t('COMMON.FILE-SETTINGS') } }}
        >
          <Choice entity={entity} />
        </Popover>
      )}
    </>
  )
}

function Choice({ entity }: { entity: InfoEntity }) {
  const t = useT()
  const labelOf = useInfoItemLabel()
  const user = useUser()
  const shown = useSetting(SettingsCatalogue.fileSettings(entity))
  const hidesFormer = useSetting(SettingsCatalogue.fileHideLeftContacts())
  const rights: Partial<Record<FileDisplayItem, UserRight>> = {
    opportunities: UserRight.VerkaufschancenNutzen,
    subscriptionContract: UserRight.WartungsmodulNutzen,
    openDuePositions:
      entity === 'customer' ? UserRight.OffenePostenKundenEinsehen : UserRight.OffenePostenLieferantenEinsehen,
  }
  const isOffered = (item: FileDisplayItem) => {
    const right = rights[item]
    return right === undefined || hasUserRight(right, user?.benutzerRechte)
  }
  return (
    <>
      {entity !== 'project' && (
        <>
          <TitledDivider title={t('FILE_CONTACTS.CONTACTS')} />
          <LabeledCheckbox
            label={t('FILE_CONTACTS.HIDE_RETIRED_CONTACTS')}
            checked={hidesFormer.value}
            onChange={({ target }) => void hidesFormer.set(target.checked)}
          />
        </>
      )}
      <TitledDivider title={t('MASK.FIELDS')} />
      {infoItemGroups(entity)
        .flat()
        .filter(isOffered)
        .map((item) => (
          <LabeledCheckbox
            key={item}
            label={labelOf(item)}
            checked={!!shown.value[item]}
            onChange={({ target }) => void shown.set({ ...shown.value, [item]: target.checked })}
          />
        ))}
    </>
  )
}
