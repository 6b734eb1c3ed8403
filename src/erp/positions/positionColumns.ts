/*
 * Builds the ordered list of columns for the position table, depending on the kind of document.
 * The small functions below `positionColumns` wrap one another: `column` supplies id, title, width
 * and accessor, others add a cell and an editor, and `fixed` and `calculated` take the editor away
 * again. The assembled list then passes through `withUnit`, which needs the final editor of a
 * column. Incoming delivery notes keep only the fields their position type defines; other
 * documents get the custom fields at the end.
 */
import type { ComponentType } from 'react'
import { SUPPLIER_ERP_ENTITIES } from '../../core/settings/catalogue.ts'
import { isFieldDefined } from '../../data/customFields.tsx'
import type { CustomFieldInfo } from '../../data/customFieldsContext.ts'
import type { AnyRecord } from '../../data/request.ts'
import { getCurrencySymbol, MOST_DECIMALS } from '../../i18n/numbers.ts'
import { sortedByName } from '../../i18n/sorting.ts'
import type { TextKey, useT } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { valueAt } from '../../lib/paths.ts'
import type { EntityType } from '../../model/index.ts'
import type { CellProps, Column } from '../../tables/columns.ts'
import { ClockTimeCell } from '../../tables/grid/cells.tsx'
import { customFieldColumn } from '../../tables/listColumns.ts'
import { CostAccountCell, CostCenterCell, LedgerAccountCell } from './accountCells.tsx'
import { shows, unitOf } from './positionKinds.ts'

interface Options {
  t: ReturnType<typeof useT>
  entity: EntityType
  /** The name of the document's currency. */
  currency?: string
  customFields: CustomFieldInfo[]
}

/** The columns for the positions of a kind of document. */
export function positionColumns({ t, entity, currency, customFields }: Options): readonly Column[] {
  // The title is translated here because the currency symbol is appended to it. Without a currency
  // the column keeps its text key as the title.
  const inCurrency = (column: Column): Column =>
    currency ? { ...column, title: `${t(column.title as TextKey)} ${getCurrencySymbol(currency)}` } : column
  // The unit depends on the row, so it is a function: for `singlePriceNet` and a position with the
  // unit `m` it returns the currency symbol followed by `/m`. Columns that `fixed` has stripped of
  // their editor get none. EUR stands in when no currency is given.
  const withUnit = (column: Column): Column =>
    column.editor === 'number'
      ? { ...column, typedUnit: (position) => unitOf(position, column.id, getCurrencySymbol(currency ?? 'EUR')) }
      : column
  // Delivery notes have no price columns, and their description is 14 rem wider: 38.8 instead of
  // 24.8.
  const isDelivery = entity === 'deliveryNote'
  // Decides which account column appears: `costAccount` for supplier documents,
  // `ledgerAccountNumber` for the others. The two are never shown together.
  const isSupply = SUPPLIER_ERP_ENTITIES.includes(entity)
  // The whole list is left out for `deliveryNote`, so a column added here is missing there even if
  // it is not a price, as with `orderAmount`.
  const prices = [
    inCurrency(price('singlePriceNet', 'PRICE')),
    calculated(inCurrency(price('totalPriceNet', 'TOTAL_PRICE'))),
    fixed(amount('orderAmount', 'ORDER_AMOUNT', { width: 7, group: OTHERS })),
    { ...price('discount', 'DISCOUNT', { width: 6 }), title: `${t('COMMON.ERP.DISCOUNT')} %` },
    line('insteadOfTotalPrice', 'INSTEAD_OF_PRICE', { width: 6.5 }),
    inCurrency(price('purchasePrice', 'PURCHASE_PRICE')),
    price('vat', 'VAT', { group: CALCULATION }),
    fixed(price('rohertrag', 'GROSS_PROFIT', { group: CALCULATION })),
    price('purchasePriceSurcharge', 'PURCHASE_PRICE_SURCHARGE', { group: CALCULATION }),
    fixed(price('singlePriceGross', 'SINGLE_PRICE_GROSS', { group: CALCULATION })),
    calculated(price('totalPriceGross', 'TOTAL_PRICE_GROSS', { group: CALCULATION })),
    price('minutePrice', 'MINUTE_PRICE', { group: CALCULATION }),
  ]
  // `supplier.name` and `responsibleUser.displayName` replace their title after the call, because
  // `Named` only accepts keys below `COMMON.ERP`. The spread of `leading` sets a property called
  // `fixed`, which has nothing to do with the function `fixed`: the description has it and can
  // still be edited.
  const columns = [
    { ...fixed(text('number', 'NUMBER', { width: 4 })), ...leading },
    { ...text('longtext', 'DESCRIPTION', { width: isDelivery ? 38.8 : 24.8 }), ...leading, names: true as const },
    { ...amount('partsListAmount', 'AMOUNT_PARTS', { width: 5 }), accessor: amountOfPart },
    amount('amount', 'AMOUNT', { width: 5 }),
    line('unit', 'UNIT', { width: 4.5 }),
    ...(isDelivery ? [] : prices),
    text('shortText', 'SHORT_TEXT', { width: 25 }),
    text('internalText', 'INTERNAL_TEXT', { width: 25 }),
    isSupply
      ? account('costAccount', 'COST_ACCOUNT', CostAccountCell)
      : account('ledgerAccountNumber', 'LEDGER_ACCOUNT', LedgerAccountCell),
    account('costCenter1Number', 'COST_CENTER', CostCenterCell),
    line('measurement', 'MEASUREMENT', { group: DIMENSIONS }),
    price('width', 'WIDTH', { group: DIMENSIONS }),
    price('weight', 'WEIGHT_TOTAL', { group: DIMENSIONS }),
    fixed(price('volume', 'VOLUME', { group: DIMENSIONS })),
    fixed(price('totalVolume', 'VOLUME_TOTAL', { group: DIMENSIONS })),
    fixed(price('singleWeight', 'WEIGHT_SINGLE', { group: DIMENSIONS })),
    price('length', 'LENGTH', { group: DIMENSIONS }),
    price('factor', 'FACTOR', { group: CALCULATION }),
    time('startTime', 'START_TIME'),
    time('endTime', 'END_TIME'),
    line('articleNumber', 'ARTICLE_NUMBER', { group: OTHERS }),
    date('dispositionStart', 'DISPO_START'),
    date('dispositionEnd', 'DISPO_END'),
    line('ownArticleNumber', 'OWN_ARTICLE_NUMBER', { group: OTHERS }),
    date('deliveryDate', 'SCHEDULED_DELIVERY_DATE'),
    date('actualDeliveryDate', 'ACTUAL_DELIVERY_DATE'),
    line('manufacturerNumber', 'MANUFACTURER_NUMBER', { group: OTHERS }),
    fixed(text('process', 'PROCEDURE', { group: OTHERS })),
    { ...fixed(text('supplier.name', 'ARTICLE_NUMBER', { width: 10, group: OTHERS })), title: 'COMMON.SUPPLIER' },
    {
      ...fixed(text('responsibleUser.displayName', 'ARTICLE_NUMBER', { width: 10, group: OTHERS })),
      title: 'COMMON.RESPONSIBLE',
    },
  ].map(withUnit)
  // Positions of incoming delivery notes are another type with fewer fields.
  if (entity === 'inboundDeliveryNote')
    return columns.filter(({ id }) => isFieldDefined('inboundPosition', id.split('.')[0]!))
  // Custom fields are appended after `withUnit` has run, so they get no `typedUnit` here.
  return [...columns, ...customFieldColumns(customFields)]
}

/**
 * These constants and the arrow functions below are only initialised once the module has been
 * evaluated, so `positionColumns` must not be called while it is still loading.
 */
const CALCULATION = 'COMMON.ERP.CALCULATION'
const DIMENSIONS = 'COMMON.DIMENSIONS'
const OTHERS = 'COMMON.ERP.MISCELLANEOUS'
/**
 * Takes the part behind `COMMON.ERP.` from each text key, so `COMMON.ERP.PRICE` allows `PRICE` and
 * an unknown title does not compile. `infer Key` makes the inner condition apply to each member of
 * the union separately.
 */
type Named = TextKey extends infer Key ? (Key extends `COMMON.ERP.${infer Name}` ? Name : never) : never

interface Details {
  /** In rem. */
  width?: number
  group?: string
}

/**
 * The id is also the path of the value, so `supplier.name` reads a nested field. The width of 7
 * rem also applies when the details only name a group.
 */
const column = (id: string, title: Named, { width = 7, group }: Details = {}): Column => ({
  id,
  title: `COMMON.ERP.${title}`,
  width: remToPx(width),
  group,
  // A field without meaning in the row yields undefined even if the record has a value:
  // `totalPriceNet` of a part stays empty, because its bill of materials already includes it.
  accessor: (position) => (shows(position, id) ? valueAt(position, id) : undefined),
})

const text = (id: string, title: Named, details?: Details): Column => ({
  ...column(id, title, details),
  editor: 'text',
})
/** A text without line breaks: Enter leaves the cell. */
const line = (id: string, title: Named, details?: Details): Column => ({ ...text(id, title, details), editor: 'line' })
/**
 * The editor `number` set here is what `withUnit` looks for; `digits` becomes part of the cell's
 * format.
 */
const figure = (id: string, title: Named, details: Details | undefined, digits: object): Column => ({
  ...column(id, title, details),
  cell: { type: 'Number', ...digits },
  editor: 'number',
})
const amount = (id: string, title: Named, details?: Details) =>
  figure(id, title, details, { maximumFractionDigits: MOST_DECIMALS })
/**
 * Unlike `amount`, this asks for at least two decimals: 5 is shown with two zeros here and as a
 * plain 5 there.
 */
const price = (id: string, title: Named, details?: Details) =>
  figure(id, title, details, { minimumFractionDigits: 2, maximumFractionDigits: MOST_DECIMALS })
const date = (id: string, title: Named): Column => ({
  ...column(id, title, { group: OTHERS }),
  cell: 'Date',
  editor: 'date',
})
const time = (id: string, title: Named): Column => ({
  ...column(id, title, { group: CALCULATION }),
  cell: ClockTimeCell,
  editor: 'time',
})
/**
 * There is no `editor`, because the cell brings its own picker. The id must be the field that
 * stores the number, since the picker writes to it.
 */
const account = (id: string, title: Named, cell: ComponentType<CellProps>): Column => ({
  ...column(id, title, { group: 'COMMON.ERP.BOOKING' }),
  cell,
})

/** A column that only the server fills. */
const fixed = ({ editor: _, ...column }: Column): Column => column
/**
 * Cannot be edited either, but carries a flag in addition. Both position totals use it.
 */
const calculated = (column: Column): Column => ({ ...fixed(column), calculated: true })
/** The columns that identify a row: they are sticky and cannot be hidden. */
const leading = { sticky: 'left', fixed: true } as const

/** How many of the part one piece of the bill of materials needs. */
const amountOfPart = ({ posId, partsListAmount }: AnyRecord) => (posId ? partsListAmount : undefined)

/**
 * The overrides must follow the spread: they turn the field's id into a string and remove the
 * filter that `customFieldColumn` may have set.
 */
const customFieldColumns = (customFields: CustomFieldInfo[]) =>
  sortedByName(customFields, ({ name }) => name).map(
    (field): Column => ({ ...customFieldColumn(field), id: String(field.id), filter: undefined }),
  )
