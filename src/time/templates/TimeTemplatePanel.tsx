/*
 * Shows tiles in one section per category, and turns a click on a tile into the presets of a new
 * time entry. The panel asks the settings which categories to show. Recent templates come from the
 * stored history, while the other categories query their records live and convert them with the
 * functions of their source. Both kinds end in the same list, which limits the number of tiles and
 * hands the chosen template back. The section then derives the presets and passes them to the
 * owner of the panel.
 */
import { ChevronRight } from 'lucide-react'
import { useState } from 'react'
import type { TimeTrackingTemplate } from '../../core/settings/catalogue.ts'
import { useUser } from '../../core/user.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import panel from '../panel.module.css'
import {
  categoryNames,
  categoryTitles,
  presetsOfTemplate,
  sources,
  type TemplateCategory,
  templateOf,
} from './categories.ts'
import css from './TimeTemplatePanel.module.css'
import { TimeTemplateSettings } from './TimeTemplateSettings.tsx'
import { useTimeTemplates } from './useTimeTemplates.ts'

/**
 * The presets are the template's linked records, with the company under the key `customer`. A
 * recent template is reported as "task", so receivers need no case for "last".
 */
export type OnTemplateSelect = (presets: Record<string, unknown>, from: Exclude<TemplateCategory, 'last'>) => void

interface Props {
  /**
   * For a recent template this may be called with a delay, after its ticket has been loaded.
   */
  onTemplateSelect: OnTemplateSelect
  /** Set if the panel fills the screen. */
  onClose?: () => void
  /** Set if the panel is beside the day. */
  onCollapse?: () => void
}

/** Records from which the user can start an entry: tasks, orders, appointments, tickets and recent templates. */
export function TimeTemplatePanel({ onTemplateSelect, onClose, onCollapse }: Props) {
  const t = useT()
  const { settingsOf } = useTimeTemplates()
  // The click handler belongs to the settings button, and all the other props go to the popover.
  const { handleClick, ...popover } = usePopoverState('bottom')
  return (
    <section
      className={`${panel.panel} ${css.panel}`}
      data-phone={onClose ? '' : undefined}
      aria-label={t('COMMON.TIMETRACKING.TEMPLATE_plural')}
    >
      <header className={panel.head}>
        {onClose && <CloseButton size="large" onClick={onClose} />}
        <h2 className={`${text.heading4} ${css.title}`}>{t('COMMON.TIMETRACKING.TEMPLATE_plural')}</h2>
        <IconButtonWithTooltip
          quiet
          icon={<SettingsIcon size={20} />}
          tooltip={t('COMMON.SETTINGS')}
          aria-haspopup="dialog"
          onClick={(event) => handleClick(event)}
        />
        {onCollapse && (
          <IconButtonWithTooltip
            quiet
            icon={<ChevronRight size={20} />}
            tooltip={t('ALERTS.CLOSE')}
            onClick={onCollapse}
          />
        )}
      </header>
      <Popover {...popover}>
        <TimeTemplateSettings />
      </Popover>
      <div className={css.body}>
        {categoryNames.map(
          (category) =>
            settingsOf(category).show &&
            (category === 'last' ? (
              <LastTemplates key={category} onSelect={onTemplateSelect} />
            ) : (
              <RecordTemplates key={category} category={category} onSelect={onTemplateSelect} />
            )),
        )}
      </div>
    </section>
  )
}

/**
 * Takes its templates from the history instead of a query, so its list has no waiting state.
 * Unlike a choice in RecordTemplates, a choice here does not save the template again.
 */
function LastTemplates({ onSelect }: { onSelect: OnTemplateSelect }) {
  const { lastTimeTemplates } = useTimeTemplates()
  const readRecords = useReadRecords()
  // Only a ticket without a number causes a request. A template without a ticket passes through as
  // undefined, and so does a ticket that the server no longer finds; both become null below.
  const choose = async (template: TimeTrackingTemplate) => {
    const presets = presetsOfTemplate(template)
    const { ticket } = presets
    // Hours are booked on the ticket's number, which templates stored by other programs lack. If it cannot be loaded,
    // the entry starts without a ticket.
    const [known] =
      ticket && !ticket.number
        ? await readRecords({
            untyped: true,
            entity: 'ticket',
            data: { id: null, title: null, number: null },
            filter: [{ id: { $eq: ticket.id } }],
          }).catch(() => [])
        : [ticket]
    // The ticket has to come after the spread to replace the stored one. A template does not hold
    // the category it came from, so "task" stands for all of them.
    onSelect({ ...presets, ticket: known ?? null }, 'task')
  }
  return (
    <TimeTemplateList category="last" templates={lastTimeTemplates} onChoose={(template) => void choose(template)} />
  )
}

/**
 * Queries the records of one category for the current user and offers them as templates.
 */
function RecordTemplates({
  category,
  onSelect,
}: {
  category: Exclude<TemplateCategory, 'last'>
  onSelect: OnTemplateSelect
}) {
  // Without a user the requests are made for the id 0.
  const userId = useUser()?.benutzerCode ?? 0
  const { saveTimeTemplate } = useTimeTemplates()
  // Only appointments bring their own order; the other categories keep the order in which the
  // server sorted them.
  const { request, order = (records) => records } = sources[category]
  // The request is built on each render. The appointment filter ends with the current day and not
  // with the current moment, so it stays the same until midnight.
  const { data, pending } = useDataProvider({ ...request(userId), live: true })
  // Empty records have to go first, because both the sorting and the conversion read fields of
  // each record.
  const templates = order(data.filter((record) => !!record)).map((record) => templateOf(category, record))
  return (
    <TimeTemplateList
      category={category}
      templates={templates}
      isLoading={pending}
      onChoose={(template) => {
        // Saving is not awaited, so the entry starts at once.
        void saveTimeTemplate(template)
        onSelect(presetsOfTemplate(template), category)
      }}
    />
  )
}

interface ListProps {
  category: TemplateCategory
  templates: readonly TimeTrackingTemplate[]
  /**
   * Left out by the recent templates, which then show the text for no data as soon as they are
   * empty.
   */
  isLoading?: boolean
  onChoose: (template: TimeTrackingTemplate) => void
}

/**
 * Shows the first `count` tiles, and the rest on demand. Tiles that are already there stay visible
 * during loading; the placeholder only appears while there is nothing to show. A count of 0 hides
 * the tiles and the button.
 */
function TimeTemplateList({ category, templates, isLoading, onChoose }: ListProps) {
  const t = useT()
  const { count } = useTimeTemplates().settingsOf(category)
  // Each category expands on its own, and is collapsed again when the panel is opened anew.
  const [isExpanded, setExpanded] = useState(false)
  // With 8 templates and a count of 5 this is 3, also while expanded, so the button remains for
  // collapsing. It is negative if there are fewer templates than the count, and then there is no
  // button.
  const others = templates.length - count
  return (
    <section aria-label={t(categoryTitles[category])} aria-busy={isLoading}>
      <TitledDivider title={t(categoryTitles[category])} />
      {templates.length > 0 && count > 0 ? (
        <>
          <div className={css.tiles}>
            {templates.slice(0, isExpanded ? undefined : count).map((template, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: tiles have no other identity than their position
              <TimeTemplateItem key={index} template={template} onClick={() => onChoose(template)} />
            ))}
          </div>
          {others > 0 && (
            <BaseActionButton
              title={isExpanded ? t('COMMON.SHOW_LESS').toLocaleLowerCase() : t('COMMON.COUNT_MORE', { count: others })}
              onClick={() => setExpanded(!isExpanded)}
            />
          )}
        </>
      ) : isLoading ? (
        <ComingLines />
      ) : (
        <p className={`${text.caption} ${text.muted}`}>{t('COMMON.NO_DATA')}</p>
      )}
    </section>
  )
}

/**
 * Title and first line fall back to a dash, while the further lines are left out if they are
 * empty.
 */
function TimeTemplateItem({ template, onClick }: { template: TimeTrackingTemplate; onClick: () => void }) {
  const { title, subtitle1, subtitle2, subtitle3, subtitle4, toApply } = template
  // The company comes from the records to apply, which lack suppliers, so the name of a supplier
  // is only on the tile itself. Missing names are dropped to avoid blank lines.
  const whole = [title, toApply?.businessPartner?.name, toApply?.project?.name].filter(Boolean)
  return (
    <Tooltip title={<span className={css.whole}>{whole.join('\n')}</span>} placement="top">
      <button type="button" onClick={onClick}>
        <span>{title || '-'}</span>
        <small>{subtitle1 || '-'}</small>
        {[subtitle2, subtitle3, subtitle4].map(
          // biome-ignore lint/suspicious/noArrayIndexKey: lines have no other identity than their position
          (line, index) => line && <small key={index}>{line}</small>,
        )}
      </button>
    </Tooltip>
  )
}
