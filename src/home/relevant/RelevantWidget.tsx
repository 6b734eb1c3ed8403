import type { ComponentType } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'
import { WidgetCard, type WidgetState } from '../../widgets/WidgetCard.tsx'
import css from './RelevantRow.module.css'
import * as rows from './rows.tsx'

const RelevantWidgetSettings = Loadable(
  lazyImport(() => import('./RelevantWidgetSettings.tsx'), 'RelevantWidgetSettings'),
)

/** In the displayed order. */
const choosable: [EntityType, ComponentType][] = [
  ['task', rows.Tasks],
  ['appointment', rows.Appointments],
  ['ticket', rows.Tickets],
  ['timeTracking', rows.ProjectTime],
  ['vacation', rows.Vacation],
  ['salesOpportunities', rows.Opportunities],
]

/** A summary of the user's day. Each line links to the page where the user can continue. */
export function RelevantWidget(state: WidgetState) {
  const t = useT()
  const openOverlay = useOpenOverlay()
  return (
    <WidgetCard
      title={t('RELEVANT_WIDGET.TITLE')}
      actions={
        <IconButtonWithTooltip
          quiet
          icon={<SettingsIcon size={20} />}
          tooltip={t('SETTINGS.SETTINGS')}
          aria-haspopup="dialog"
          onClick={() => openOverlay({ width: 'settings', view: <RelevantWidgetSettings /> })}
        />
      }
      {...state}
    >
      <Rows />
    </WidgetCard>
  )
}

function Rows() {
  const shown = useSetting(SettingsCatalogue.relevantWidgetVisibleViews()).value
  const isAllowed = useSetting(SettingsCatalogue.adminEnabledShowingBirthdays()).value
  const isWanted = useSetting(SettingsCatalogue.userEnabledShowingBirthdays()).value
  return (
    <dl className={css.rows}>
      {choosable.map(([entity, Row]) => shown.includes(entity) && <Row key={entity} />)}
      {isAllowed && isWanted && <rows.Birthdays />}
      <rows.UnreadMails />
      {shown.includes('travelReceipts') && <rows.TravelReceipts />}
    </dl>
  )
}
