import { DateTime } from 'luxon'
import { useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { TenantLink } from '../../core/tenant.tsx'
import { useAreDocumentClassesKnown, useDocumentClasses } from '../../data/documentClasses.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { PeriodSwitcher } from '../../ui/fields/PeriodSwitcher.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import { NavigationPopover } from '../../ui/stack/NavigationPopover.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { useSpareMoment } from '../../ui/waiting/lazy.tsx'
import { Count } from '../../widgets/Count.tsx'
import { WidgetCard, type WidgetState } from '../../widgets/WidgetCard.tsx'
import {
  hrefOf,
  type Kind,
  keyOf,
  kindName,
  kindsOf,
  overviewFilter,
  overviewSections,
  type Shown,
} from './countedKinds.ts'
import { OverviewOptions } from './OverviewOptions.tsx'
import css from './OverviewWidget.module.css'
import { usePeople } from './usePeople.ts'
import { usePeriod } from './usePeriod.ts'

/** Shows how many records of each kind there are in a day, week or month. */
export function OverviewWidget(state: WidgetState) {
  const t = useT()
  const { unit, moment, show, ...period } = usePeriod()
  const { people, failed, refetch } = usePeople()
  const [isChoosing, setIsChoosing] = useState(false)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const options = useMemo(() => {
    const chooseKinds = () => {
      setAnchor(null)
      setIsChoosing(true)
    }
    const view = <OverviewOptions onChooseUnit={() => show(DateTime.now())} onChooseKinds={chooseKinds} />
    return { title: t('COMMON.SETTINGS'), view }
  }, [t, show])
  const switcher = { initialTime: moment, timeUnit: unit, onChange: show }
  return (
    <WidgetCard
      title={t('NAVIGATION.OVERVIEW')}
      subtitle={!isChoosing && <PeriodSwitcher only="title" {...switcher} />}
      actions={
        isChoosing ? (
          <BaseActionButton title={t('COMMON.APPLY')} onClick={() => setIsChoosing(false)} />
        ) : (
          <>
            <PeriodSwitcher only="arrows" {...switcher} />
            <IconButtonWithTooltip
              quiet
              icon={<SettingsIcon size={20} />}
              tooltip={t('COMMON.SETTINGS')}
              aria-haspopup="dialog"
              onClick={(event) => setAnchor(event.currentTarget)}
            />
            <NavigationPopover
              open={!!anchor}
              anchorEl={anchor}
              anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
              onClose={() => setAnchor(null)}
              initialView={options}
            />
          </>
        )
      }
      {...state}
    >
      {failed && <FailedAlert onTryAgain={refetch} />}
      <Sections
        shown={people === null ? undefined : { ...period, people }}
        isUnknown={failed}
        isChoosing={isChoosing}
      />
    </WidgetCard>
  )
}

interface CountedProps {
  /** Undefined until the users are known. */
  shown: Shown | undefined
  /** The users could not be loaded. */
  isUnknown?: boolean
}

function Sections({ shown, isUnknown, isChoosing }: CountedProps & { isChoosing: boolean }) {
  const t = useT()
  const language = useLanguage()
  const choices = useSetting(SettingsCatalogue.overviewWidgetConfig())
  const classes = new Set(useDocumentClasses().map(({ name }) => name))
  // Waits until the more important widgets have sent their requests.
  const isTime = useSpareMoment()
  const isKnown = useAreDocumentClassesKnown()
  if (!isTime || !isKnown) return <ComingLines count={9} />
  return overviewSections.map(({ title, kinds }) => {
    const isChosen = (key: string) => choices.value[key] ?? true
    const listed = kindsOf(kinds, [...classes], language).filter((kind) => isChoosing || isChosen(keyOf(kind)))
    return (
      listed.length > 0 && (
        <section key={title} className={css.section}>
          <TitledDivider className={css.title} title={t(title)} horizontalPadding />
          <ul className={css.kinds}>
            {listed.map((kind) => {
              const key = keyOf(kind)
              return (
                <li key={key}>
                  {isChoosing ? (
                    <LabeledCheckbox
                      label={kindName(kind)}
                      checked={isChosen(key)}
                      onChange={({ target }) => void choices.set({ ...choices.value, [key]: target.checked })}
                    />
                  ) : (
                    <CountedKind kind={kind} shown={shown} isUnknown={isUnknown} />
                  )}
                </li>
              )
            })}
          </ul>
        </section>
      )
    )
  })
}

function CountedKind({ kind, shown, isUnknown }: CountedProps & { kind: Kind }) {
  const { total, pending, failed, refetch } = useDataProvider(
    {
      untyped: true,
      live: true,
      batch: 'overview',
      entity: kind.entity,
      operationName: 'CountForOverview',
      data: { id: null },
      filter: shown && overviewFilter(kind, shown),
      skip: !shown,
    },
    1,
  )
  const name = kindName(kind)
  return (
    <TenantLink to={shown ? hrefOf(kind, shown) : ''}>
      <span title={name}>{name}</span>
      <Count
        of={total}
        pending={pending || !shown}
        failed={failed || isUnknown}
        onTryAgain={isUnknown ? undefined : refetch}
      />
    </TenantLink>
  )
}
