/*
 * Shows the key figures of one month on cards, some as comparisons with the year before and some
 * as plain lists. Titles, fields and their order come from `dashboardFigures.ts`, and a single
 * request gets the figures for all cards. The picker works with two dates, the month on show and
 * the month asked for, and figures appear only when both agree and the answer has arrived. Until
 * then the cards keep their titles and show placeholders.
 */
import { ArrowUp } from 'lucide-react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { isThere } from '../../data/answers.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import { WidgetCard } from '../../widgets/WidgetCard.tsx'
import { businessYearLabel } from './businessYear.ts'
import { comparisons, type FigureLine, figureFields, figureLists } from './dashboardFigures.ts'
import css from './StatisticDashboard.module.css'
import { StatisticPeriodPicker } from './StatisticPeriodPicker.tsx'
import { StatisticScreen } from './StatisticScreen.tsx'
import { trendOf } from './trend.ts'
import { useBusinessYear, useFirstInvoiceDate } from './useBusinessYear.ts'
import { useChosenMonth } from './useChosenPeriod.ts'

/** In ms. Longer than in other statistics, because the server has much to calculate. */
const STEPPING = 400

/** Key figures of a month, compared with the previous year. */
export function StatisticDashboard() {
  const t = useT()
  const onlyRa = useSetting(SettingsCatalogue.statisticConsiderInvoiceLedger()).value
  // `asked` can differ from `picker.value` for a while. The request uses `asked`, the titles use
  // the value of the picker.
  const { picker, asked } = useChosenMonth(STEPPING)
  const month = picker.value
  const { firstInvoice } = useFirstInvoiceDate()
  // Only the labels need the beginning of the business year, so the request below does not wait
  // for it.
  const { firstMonth, answer: beginning } = useBusinessYear()
  const { data, ...answer } = useDataProvider({
    entity: 'companyKpis',
    data: figureFields,
    vars: {
      // At noon the date is the same in most time zones.
      date: asked.set({ hour: 12 }).toISO(),
      onlyRa,
      calcEoMSalesAmountYear: true,
      calcEoMSalesAmountMonth: true,
      calcEoMOrderAmountYear: true,
      calcEoMOrderAmountMonth: true,
    },
  })
  // While another month is loading, the previous figures must not appear under its name.
  const figures = answer.pending || +asked !== +month ? undefined : data[0]
  // Empty until the beginning is known, because `businessYearLabel` would otherwise fall back to
  // the calendar year. For March 2025 and a `firstMonth` of 4, the business year began in April
  // 2024: `back` 0 gives "24/25" and `back` 1 gives "23/24".
  const yearOf = (back: number) => (isThere(beginning) ? businessYearLabel(month, firstMonth, back) : '')
  // The filter drops the year if the line has none or if its label is still empty, so that no
  // space is left at the end.
  const nameOf = ({ name, year, value }: FigureLine) =>
    [t(name, { value }), year && yearOf(year === 'this' ? 0 : 1)].filter(Boolean).join(' ')

  return (
    <StatisticScreen answer={answer} controls={<StatisticPeriodPicker unit="month" min={firstInvoice} {...picker} />}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: lets keyboard users scroll */}
      <div className={css.cards} tabIndex={0}>
        <h2 className={text.unseen}>{t('STATISTIC.dashboard')}</h2>
        {comparisons.map(({ title, of, now, before, variation }) => (
          <WidgetCard
            key={title}
            title={`${t(title)} ${of === 'month' ? formatDateTime(month, 'MMMM yyyy') : yearOf(0)}`}
          >
            {figures ? (
              <Comparison now={figures[now]} before={figures[before]} variation={figures[variation]} />
            ) : (
              <div className={css.comparison} data-loading />
            )}
          </WidgetCard>
        ))}
        {figureLists.map(({ title, lines }) => (
          <WidgetCard key={title} title={t(title)}>
            <dl className={css.lines}>
              {lines.map((line: FigureLine) => (
                <div key={line.field}>
                  <dt>{nameOf(line)}</dt>
                  <dd>{figures ? figure(figures[line.field], line.isAmount) : <i className={css.bar} />}</dd>
                </div>
              ))}
            </dl>
          </WidgetCard>
        ))}
      </div>
    </StatisticScreen>
  )
}

/**
 * A figure that is null leaves its place empty; the card itself stays.
 */
interface ComparisonProps {
  now: number | null
  before: number | null
  /** In percent. If the earlier figure was 0, it is "Infinity" or "-Infinity". */
  variation: number | string | null
}

function Comparison({ now, before, variation }: ComparisonProps) {
  const t = useT()
  // Gives the text, the tone and the angle of the arrow. Without a trend, both the percentage and
  // the arrow are left out. There is one icon for all directions, rotated by `turn` degrees.
  const trend = trendOf(variation)
  return (
    <div className={css.comparison}>
      <span className={css.now}>{figure(now, true)}</span>
      <span className={css.before}>
        <span>{figure(before, true)}</span>
        {trend && (
          <span data-trend={trend.tone}>
            {trend.text} {t('DASHBOARD.PERCENT_TO_PREVIOUS_YEAR')}
          </span>
        )}
      </span>
      {trend && (
        <ArrowUp
          className={css.arrow}
          size={40}
          aria-hidden
          data-trend={trend.tone}
          style={{ rotate: `${trend.turn}deg` }}
        />
      )}
    </div>
  )
}

/**
 * Null and undefined become an empty text, but 0 is written, unlike in `StatisticTable`, where
 * cells with 0 stay empty. The space before the euro sign does not break, so the sign cannot slip
 * to the next line.
 */
const figure = (value: number | null | undefined, isAmount = false) =>
  value == null ? '' : `${formatNumber(value, { maximum: 0 })}${isAmount ? '\u00a0€' : ''}`
