/*
 * Describes the cards of the dashboard as data: their titles, the fields they show and how these
 * are written. `StatisticDashboard` draws `comparisons` and then `figureLists` in the order given
 * here, and `figureFields` gathers the fields of both for the request. A figure that is added to
 * one of the lists is therefore requested and shown without a change elsewhere.
 */
import type { TextKey } from '../../i18n/texts.ts'
import type { Entities } from '../../model/index.ts'

/**
 * Taken from the model, so that a wrong field name does not compile. The names must be spelt as
 * they are there, including `incomming`.
 */
type Field = keyof Entities['companyKpis']['fields']

/** A figure of the chosen month or its business year, and the same figure a year before. */
interface Comparison {
  /**
   * Also the React key of the card, so it must be unique among the comparisons.
   */
  title: TextKey
  /**
   * Decides only whether the month or the business year follows the title. It does not select any
   * fields, so it has to match those given below.
   */
  of: 'month' | 'year'
  now: Field
  /**
   * Comes from the server like `now`, so no second request for the previous year is needed.
   */
  before: Field
  /** The change in percent. */
  variation: Field
}

/**
 * A name with one figure. The name may occur several times in a card, because the year or the
 * value can complete it.
 */
export interface FigureLine {
  name: TextKey
  /**
   * Also the React key of the line, so a field may occur only once in a card.
   */
  field: Field
  /**
   * Adds the euro sign. Left out for counts, days and hours.
   */
  isAmount?: true
  /** Adds the current or previous business year to the name. */
  year?: 'this' | 'last'
  /** The value of the placeholder in the name. */
  value?: string
}

/**
 * The percentages are fields too: the dashboard does not calculate them from `now` and `before`.
 */
export const comparisons: Comparison[] = [
  {
    title: 'DASHBOARD.SALES',
    of: 'month',
    now: 'salesAmountCurrentMonth',
    before: 'salesAmountCurrentMonthLastYear',
    variation: 'salesAmountVariationMonthPercent',
  },
  {
    title: 'DASHBOARD.SALES_FISCAL_YEAR',
    of: 'year',
    now: 'salesAmountCurrentYear',
    before: 'salesAmountLastYear',
    variation: 'salesAmountVariationYearPercent',
  },
  {
    title: 'DASHBOARD.INCOMING_ORDERS',
    of: 'month',
    now: 'incommingOrdersAmountCurrentMonth',
    before: 'incommingOrdersAmountCurrentMonthLastYear',
    variation: 'incommingOrdersAmountVariationMonthPercent',
  },
  {
    title: 'DASHBOARD.INCOMING_ORDERS_FISCAL_YEAR',
    of: 'year',
    now: 'incommingOrdersAmountCurrentYear',
    before: 'incommingOrdersAmountLastYear',
    variation: 'incommingOrdersAmountVariationYearPercent',
  },
]

/**
 * The limit in `value` is mere text for the placeholder and selects nothing. It must fit the field
 * by hand, as "10.000 €" does with `countNewCustomerUpTo10kCurrentYear`.
 */
const upTo = 'DASHBOARD.NEW_CUSTOMERS_SALES_TO_VALUE'
const above = 'DASHBOARD.NEW_CUSTOMERS_SALES_BIGGER_THAN_VALUE'

/**
 * The order of the lines carries meaning. For new customers only the two amounts name their year;
 * the counts have the same names in both years and can be told apart only by the amount above
 * them.
 */
export const figureLists: { title: TextKey; lines: FigureLine[] }[] = [
  {
    title: 'DASHBOARD.EMPLOYEE_KEY_FIGURES',
    lines: [
      { name: 'DASHBOARD.SICK_DAYS', field: 'sickDaysCurrentYear' },
      { name: 'DASHBOARD.SICK_DAYS_PREVIOUS_YEAR', field: 'sickDaysLastYearUntilDate' },
      { name: 'DASHBOARD.HOLIDAYS', field: 'holidaysCurrentYear' },
      { name: 'DASHBOARD.HOLIDAYS_PREVIOUS_YEAR', field: 'holidaysLastYearUntilDate' },
      { name: 'DASHBOARD.PROJECT_HOURS', field: 'timeTrackingProjectHoursCurrentYear' },
      { name: 'DASHBOARD.PROJECT_HOURS_PREVIOUS_YEAR', field: 'timeTrackingProjectLastYearUntilDate' },
    ],
  },
  {
    title: 'DASHBOARD.PROSPECTIVE_CUSTOMER',
    lines: [
      { name: 'DASHBOARD.COUNT_PROSPECTIVE_CUSTOMER', year: 'this', field: 'countProspectiveCustomerCurrentYear' },
      { name: 'DASHBOARD.COUNT_PROSPECTIVE_CUSTOMER', year: 'last', field: 'countProspectiveCustomerLastYear' },
      { name: 'DASHBOARD.COUNT_OPEN_OFFERS', field: 'countOpenOffers' },
      { name: 'DASHBOARD.COUNT_OPEN_OPPORTUNITIES', field: 'countOpenOpportunities' },
      { name: 'DASHBOARD.SUM_OPEN_OPPORTUNITIES', isAmount: true, field: 'amountOpenOpportunities' },
      { name: 'DASHBOARD.SUM_OPEN_OPPORTUNITIES_RATED', isAmount: true, field: 'amountOpenOpportunitiesRated' },
    ],
  },
  {
    title: 'DASHBOARD.NEW_CUSTOMERS',
    lines: [
      {
        name: 'DASHBOARD.NEW_CUSTOMERS_SALES',
        year: 'this',
        isAmount: true,
        field: 'salesAmountNewCustomerCurrentYear',
      },
      { name: upTo, value: '1.000 €', field: 'countNewCustomerUpTo1kCurrentYear' },
      { name: upTo, value: '10.000 €', field: 'countNewCustomerUpTo10kCurrentYear' },
      { name: upTo, value: '30.000 €', field: 'countNewCustomerUpTo30kCurrentYear' },
      { name: above, value: '30.000 €', field: 'countNewCustomerFrom30kCurrentYear' },
      { name: 'DASHBOARD.NEW_CUSTOMERS_SALES', year: 'last', isAmount: true, field: 'salesAmountNewCustomerLastYear' },
      { name: upTo, value: '1.000 €', field: 'countNewCustomerUpTo1kLastYear' },
      { name: upTo, value: '10.000 €', field: 'countNewCustomerUpTo10kLastYear' },
      { name: upTo, value: '30.000 €', field: 'countNewCustomerUpTo30kLastYear' },
      { name: above, value: '30.000 €', field: 'countNewCustomerFrom30kLastYear' },
    ],
  },
  {
    title: 'DASHBOARD.COMPANY_KEY_FIGURES',
    lines: [
      { name: 'DASHBOARD.CUSTOMER_VACANT_POSITIONS', isAmount: true, field: 'amountVacantPositionsCustomer' },
      { name: 'DASHBOARD.VACANT_POSITIONS_DUE', isAmount: true, field: 'amountVacantPositionsCustomerDue' },
      { name: 'DASHBOARD.SUPPLIER_VACANT_POSITIONS', isAmount: true, field: 'amountVacantPositionsSupplier' },
      { name: 'DASHBOARD.VACANT_POSITIONS_DUE', isAmount: true, field: 'amountVacantPositionsSupplierDue' },
    ],
  },
]

/**
 * A comparison adds three fields, a line adds one. A field that occurs twice does no harm, because
 * it becomes a single key in the object below.
 */
const fields: Field[] = [
  ...comparisons.flatMap(({ now, before, variation }) => [now, before, variation]),
  ...figureLists.flatMap(({ lines }) => lines.map(({ field }) => field)),
]
/** The fields of all figures, for one request. */
export const figureFields = Object.fromEntries(fields.map((field) => [field, null])) as Record<Field, null>
