import { useEffect, useMemo } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { NavigationOverlay } from '../../ui/stack/NavigationOverlay.tsx'

type BordersKind = Parameters<typeof SettingsCatalogue.tablesLayoutBorders>[0]

interface Props {
  close: () => void
  entityType?: string
  /** For tables that store their lines separately. */
  settingsKey?: BordersKind
}

/** The user's settings for the look of tables. Mount it while it is open. */
export function TableSettingsOverlay({ close, entityType, settingsKey }: Props) {
  const t = useT()
  const initialView = useMemo(
    () => ({
      title: `${t('SETTINGS.SETTINGS')}: ${t('SETTINGS.TABLES')}`,
      view: <TableBordersSection settingsKey={settingsKey} />,
    }),
    [t, settingsKey],
  )
  useEffect(() => trackEvent('OpenTableSettings', { entryPoint: entityType }), [entityType])
  return <NavigationOverlay open close={close} withBreadcrumbs initialView={initialView} />
}

function TableBordersSection({ settingsKey }: { settingsKey?: BordersKind }) {
  const t = useT()
  const borders = useTableBorders(settingsKey)
  const isWide = useIsScreenFrom('md')
  const line = (side: 'vertical' | 'horizontal') => ({
    checked: borders.value[side],
    onChange: () => void borders.set({ ...borders.value, [side]: !borders.value[side] }),
  })
  return (
    <CollapsibleSection title={t('SETTINGS.TABLES.LAYOUT')} defaultOpen>
      {isWide && <LabeledCheckbox label={t('SETTINGS.TABLES.LAYOUT.BORDERS.VERTICAL')} {...line('vertical')} />}
      <LabeledCheckbox label={t('SETTINGS.TABLES.LAYOUT.BORDERS.HORIZONTAL')} {...line('horizontal')} />
    </CollapsibleSection>
  )
}

/** The user's choice of lines between the cells of tables. */
export function useTableBorders(kind?: BordersKind) {
  return useSetting(useMemo(() => SettingsCatalogue.tablesLayoutBorders(kind), [kind]))
}
