/*
 * Draws the header of the statistics: a menu of all groups, a menu of the statistics in the open
 * group, and a popover with settings. `useStatisticTree` turns the groups into the tree that the
 * user may see, and both menus as well as the overview in `StatisticPage.tsx` draw from it. A
 * choice in a menu only navigates; what is selected comes back as `id`, so the header keeps no
 * state for it.
 */
import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useTenantNavigate } from '../../core/tenant.tsx'
import { useUser } from '../../core/user.tsx'
import { hasUserRight } from '../../data/rights.ts'
import { textOf, useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { type TreeNode, TreeView } from '../../ui/lists/TreeView.tsx'
import { ChevronDownIcon, SettingsIcon } from '../../ui/look/icons.tsx'
import page from '../../ui/look/page.module.css'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'
import css from './StatisticPage.module.css'
import { findStatistic, statisticGroups } from './statistics.ts'

/**
 * Falls back to the id, so that a statistic without a text still has a label.
 */
const nameOf = (id: string) => textOf('STATISTIC', id) ?? id

/** The title of the statistic and the menu of all others. */
export function StatisticHeader({ id }: { id: string | undefined }) {
  const t = useT()
  const tree = useStatisticTree()
  // Three cases follow. If nothing is found, the first menu invites the user to pick; with a group
  // alone, it shows the name of the group; with a statistic, the second menu appears too. The
  // `group!` below relies on a statistic coming together with its group. If the user's tree lacks
  // that group, the second menu is empty.
  const { group, statistic } = findStatistic(id)
  return (
    <header className={`${page.head} ${page.ruled}`}>
      <PageBackButton href="/more" />
      <h1 className={`${text.heading3} ${css.title}`}>{t('MORE.STATISTICS')}</h1>
      <Choice
        label={group ? nameOf(group.id) : t('COMMON.PICK_FROM', { from: t('MORE.STATISTICS') })}
        tree={tree}
        selected={id}
      />
      {statistic && (
        <Choice
          isStrong
          label={nameOf(statistic.id)}
          tree={tree.find((node) => node.id === group!.id)?.children ?? []}
          selected={id}
        />
      )}
      <Settings hasSales={statistic?.id !== 'timecard'} />
    </header>
  )
}

/** The statistics that the user may see, without empty groups. */
export function useStatisticTree(): TreeNode[] {
  // The result is not used. `nameOf` reads the texts without a hook, so this call is what ties the
  // labels to the language.
  useT()
  const rights = useUser()?.benutzerRechte
  // One right out of `anyOfRights` is enough. A statistic without such a list is shown to
  // everybody, one with an empty list to nobody. The groups must be filtered after their
  // statistics, because only then is it known which of them are empty.
  return statisticGroups
    .map(({ id, statistics }) => ({
      id,
      label: nameOf(id),
      children: statistics
        .filter(({ anyOfRights }) => !anyOfRights || anyOfRights.some((right) => hasUserRight(right, rights)))
        .map(({ id }) => ({ id, label: nameOf(id) })),
    }))
    .filter(({ children }) => children.length)
}

interface ChoiceProps {
  label: string
  isStrong?: boolean
  tree: TreeNode[]
  selected: string | undefined
}

function Choice({ label, isStrong, tree, selected }: ChoiceProps) {
  const navigate = useTenantNavigate()
  // `handleClick` belongs to the button; the rest are the props of the popover.
  const { handleClick, ...popover } = usePopoverState()
  // Opens the groups of the first render. The initial value is not calculated again, so a group
  // that joins the tree later is not in this list.
  const [expanded, setExpanded] = useState(() => tree.map(({ id }) => id))
  return (
    <>
      <BaseActionButton
        color="text01"
        className={isStrong ? css.chosen : undefined}
        title={label}
        aria-haspopup="dialog"
        aria-expanded={popover.open}
        onClick={(event) => handleClick(event)}
      >
        <ChevronDownIcon size={16} />
      </BaseActionButton>
      <Popover {...popover} anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}>
        <div className={css.choices}>
          <TreeView
            aria-label={label}
            data={tree}
            selectable="leaf"
            selected={selected}
            expanded={expanded}
            onNodeToggle={(_, next) => setExpanded(next)}
            onChange={(chosen) => {
              // The header can outlive the navigation, since it has no key in `StatisticPage`, and
              // the menu would then stay open over the new statistic.
              popover.onClose()
              navigate(`/more/statistic/${chosen}`)
            }}
          />
        </div>
      </Popover>
    </>
  )
}

/** Settings that apply to all statistics. `hasSales` is false if the shown one has no invoices. */
function Settings({ hasSales }: { hasSales: boolean }) {
  const t = useT()
  const { handleClick, ...popover } = usePopoverState()
  // The checkboxes write straight to the settings, so there is no button for saving.
  const onlyLedger = useSetting(SettingsCatalogue.statisticConsiderInvoiceLedger())
  // Both directions are stored in one value. A change must therefore write a copy with one of them
  // replaced, or the other would be lost.
  const borders = useSetting(SettingsCatalogue.tablesLayoutBordersStatistics())
  return (
    <>
      <IconButtonWithTooltip
        quiet
        className={css.settings}
        icon={<SettingsIcon size={20} />}
        tooltip={t('COMMON.SETTINGS')}
        aria-haspopup="dialog"
        onClick={(event) => handleClick(event)}
      />
      <Popover
        {...popover}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        <div className={css.choices}>
          {hasSales && (
            <LabeledCheckbox
              label={t('COMMON.INVOICE_LEDGER')}
              checked={onlyLedger.value}
              onChange={({ target }) => onlyLedger.set(target.checked)}
            />
          )}
          <TitledDivider title={t('SETTINGS.TABLES.LAYOUT')} />
          {(['vertical', 'horizontal'] as const).map((direction) => (
            <LabeledCheckbox
              key={direction}
              label={t(`SETTINGS.TABLES.LAYOUT.BORDERS.${direction === 'vertical' ? 'VERTICAL' : 'HORIZONTAL'}`)}
              checked={borders.value[direction]}
              onChange={({ target }) => borders.set({ ...borders.value, [direction]: target.checked })}
            />
          ))}
        </div>
      </Popover>
    </>
  )
}
