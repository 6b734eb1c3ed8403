import type { SimpleReportConf } from '../../core/settings/catalogue.ts'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { formatNumber, getCurrencySymbol, MOST_DECIMALS } from '../../i18n/numbers.ts'
import { clamp } from '../../lib/numbers.ts'
import { type DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { hasDiscount, isPageBreak, isSum } from '../positions/positionKinds.ts'
import type { PdfBlock, PdfCell, PdfColumns, PdfDefinition, PdfTableLayout, PdfText } from './pdf/blocks.ts'
import { isCreditNote, paperAddress, paperTitle, reportTexts } from './reportTexts.ts'

export interface ReportInput {
  kind: DocumentKind
  /** With the positions to print, without the parts of bills of materials. */
  document: AnyRecord & { positionList: readonly AnyRecord[] }
  conf: SimpleReportConf
  /** The return address in one line. */
  sender: string
  head?: PdfBlock[]
  closing?: PdfBlock[]
  /** Pictures as data URLs. */
  logo?: string
  signature?: { picture: string; name: string }
}

/** In points. Two opposite margins of this size still leave room for text. */
export const LARGEST_MARGIN = 250
export const PAGE_WIDTH = 595

/** The settings with values of a type. */
export type ConfName<Value> = {
  [name in keyof SimpleReportConf]: SimpleReportConf[name] extends Value ? name : never
}[keyof SimpleReportConf]

/** The lengths that cannot be 0, and what is printed instead. */
const insteadOfZero: Partial<Record<ConfName<number>, number>> = {
  logoWidth: 150,
  headerMarginTop: 30,
  headerMarginLeft: 50,
  headerMarginRight: 50,
  footerMarginTop: 30,
  footerMarginLeft: 50,
  footerMarginRight: 50,
}
/** A margin or width as it is printed, in points. */
export const printedLength = (conf: SimpleReportConf, name: ConfName<number>) => conf[name] || insteadOfZero[name] || 0

/** The definition of the PDF that is made in the browser. */
export function simpleReport(input: ReportInput): PdfDefinition {
  const { kind, document, conf, sender, head, closing, logo, signature } = input
  const text = reportTexts(document)
  const title = paperTitle(kind, document)
  const showsPrices = conf.positionShowPrices && kind !== 'deliveryNote'
  const address = paperAddress(kind, document)
  const { tables, endsWithBreak } = positions(document, text, {
    showsPrices,
    showsInternalTexts: conf.positionShowAdditionalText,
  })
  const sums = showsPrices
    ? [...totals(document, text), ...(isCreditNote(kind, document) ? [] : paymentTerms(document, text))]
    : []
  const ending: PdfBlock[] = [
    ...(sums.length ? [{ stack: sums, headlineLevel: SUMS, unbreakable: true }] : []),
    ...(conf.metaShowFooterText && closing
      ? [{ stack: closing, headlineLevel: CLOSING, margin: [0, 12, 0, 0] as Margins }]
      : []),
    ...(signature ? [signed(signature.name)] : []),
  ]
  return {
    pageMargins: [
      conf.pageMarginLeft,
      conf.pageMarginTop,
      conf.pageMarginRight,
      Math.max(conf.pageMarginBottom, footerHeight(conf)),
    ].map((margin) => clamp(margin, 0, LARGEST_MARGIN)) as Margins,
    defaultStyle: { fontSize: 8 },
    pageBreakBefore,
    // Defined once by name, because every page repeats the head.
    images: { ...(logo && { logo }), ...(signature && { signature: signature.picture }) },
    header: (page) => [
      letterhead(conf, !!logo),
      page > 1 ? { text: `${title} · ${text('page')} ${page}`, absolutePosition: aboveText(conf) } : '',
    ],
    footer: {
      margin: marginsOf(conf, 'footer'),
      fontSize: FOOTER_SIZE,
      // Copied, because the generator changes its input, which belongs to the settings.
      columns: conf.footerColumns.filter(isRecord).map((column) => ({ text: '', ...structuredClone(column) })),
    },
    content: [
      {
        bold: true,
        margin: [0, 35, 0, 50],
        stack: [{ text: sender, color: FAINT, fontSize: 8, margin: [0, 0, 0, 5] }, ...(address ? [address] : [])],
      },
      { text: title, fontSize: 12, bold: true, margin: [0, 0, 0, 20] },
      facts({ text, document, conf, date: formatDateTime(document[recordKinds[kind].date], 'dd.MM.yyyy') }),
      ...(kind === 'invoice' ? servicePeriod(document, text) : []),
      ...(conf.metaShowHeaderText && head ? [{ stack: head }] : []),
      ...tables,
      ...(endsWithBreak && ending.length ? [{ stack: ending, pageBreak: 'before' as const }] : ending),
    ],
  }
}

type Text = ReturnType<typeof reportTexts>

type Margins = [left: number, top: number, right: number, bottom: number]
const marginsOf = (conf: SimpleReportConf, part: 'header' | 'footer') =>
  (['Left', 'Top', 'Right', 'Bottom'] as const).map((side) => printedLength(conf, `${part}Margin${side}`)) as Margins

const letterhead = (conf: SimpleReportConf, hasLogo: boolean): PdfBlock => ({
  margin: marginsOf(conf, 'header'),
  columns: [
    { text: '', width: '*' },
    // The logo must fit into the top margin: the generator does not print what exceeds it.
    {
      width: 'auto',
      stack: hasLogo ? [{ image: 'logo', fit: [printedLength(conf, 'logoWidth'), logoHeight(conf)] }] : [],
    },
  ],
})
const aboveText = ({ pageMarginLeft, pageMarginTop }: SimpleReportConf) => ({
  x: pageMarginLeft,
  y: Math.max(0, pageMarginTop - 20),
})
function logoHeight(conf: SimpleReportConf) {
  const [, top, , bottom] = marginsOf(conf, 'header')
  return Math.max(1, conf.pageMarginTop - top - bottom)
}

const FOOTER_SIZE = 6

/** Estimates the height of the footer, because the generator does not print what exceeds the bottom margin. */
function footerHeight(conf: SimpleReportConf) {
  const [left, top, right, bottom] = marginsOf(conf, 'footer')
  const texts = conf.footerColumns.filter(isRecord).map((column) => String('text' in column ? column.text : ''))
  const lettersOfALine = Math.max(1, (PAGE_WIDTH - left - right) / texts.length / (FOOTER_SIZE * 0.55))
  const heights = texts.map((text) => linesOf(text, lettersOfALine))
  return heights.length ? top + Math.max(...heights) * FOOTER_SIZE * 1.2 + bottom : 0
}

/** Estimates how many lines a text takes. */
const linesOf = (text: string, lettersOfALine: number) =>
  text.split('\n').reduce((lines, line) => lines + Math.max(1, Math.ceil(line.length / lettersOfALine)), 0)

const FAINT = '#aaa'
const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null
/** Shows up to six decimals, because amounts can also be weights and lengths. */
const formatAmount = (amount: number | null | undefined) => formatNumber(amount, { minimum: 0, maximum: 6 })

interface FactsInput {
  text: Text
  document: AnyRecord
  conf: SimpleReportConf
  date: string | undefined
}

function facts({ text, document, conf, date }: FactsInput): PdfColumns {
  const { businessPartnerContactCombined: partner, user } = document
  const partnerNumber = partner?.businessPartner?.data?.number
  const isSupplier = businessPartnerEntity(document) === 'supplier'
  const fact = (isShown: unknown, name: Parameters<Text>[0], value: unknown, more?: object) =>
    isShown ? [{ width: '*', stack: [`${text(name)}:`, String(value ?? '')], ...more }] : []
  return {
    fontSize: 6,
    bold: true,
    margin: [0, 0, 0, 10],
    columns: [
      fact(conf.metaShowClientNumber && partnerNumber, isSupplier ? 'supplierNumber' : 'clientNumber', partnerNumber),
      fact(conf.metaShowContact, 'contact', user?.displayName),
      fact(conf.metaShowPhoneNumber, 'phoneNumber', user?.phoneNumber),
      // Addresses would break at their hyphens.
      fact(conf.metaShowEMail, 'eMail', user?.eMail, { width: 'auto', noWrap: true }),
      fact(conf.metaShowDate, 'date', date, { alignment: 'right' }),
    ].flat(),
  }
}

/** Invoices must state when the service was provided. */
function servicePeriod({ serviceStartDate, serviceEndDate }: AnyRecord, text: Text): PdfBlock[] {
  const days = [serviceStartDate, serviceEndDate].flatMap((date) => formatDateTime(date, 'dd.MM.yyyy') ?? [])
  const [from, to = from] = days
  if (!from) return []
  return [
    { text: from === to ? text('serviceDate', { from }) : text('servicePeriod', { from, to }), margin: [0, 0, 0, 10] },
  ]
}

/** Rows with a text or a sum. All other rows are sold items. */
const spokenRows: Partial<Record<ErpPositionsArt, { isBold?: true }>> = {
  TITEL: { isBold: true },
  TITEL_INTERN: { isBold: true },
  TITEL_OHNE_NUMMER: { isBold: true },
  UMWANDLUNGSHISTORIE: { isBold: true },
  TITELSUMME: { isBold: true },
  TEXTZEILE: {},
  ZWISCHENSUMME: {},
}
const isTitle = (position: AnyRecord) => String(position.positionKind).startsWith('TITEL') && !isSum(position)
const spokenRow = ({ positionKind }: AnyRecord) => spokenRows[positionKind as ErpPositionsArt]

interface PositionsOptions {
  showsPrices: boolean
  showsInternalTexts: boolean
}

/**
 * A table for the positions, and another one after each page break. Several breaks in a row count as one. `endsWithBreak`
 * is set if the rest of the document belongs on a new page.
 */
function positions(document: ReportInput['document'], text: Text, options: PositionsOptions) {
  const { showsPrices } = options
  const pages: AnyRecord[][] = [[]]
  for (const position of document.positionList)
    if (isPageBreak(position)) pages.push([])
    else if (showsPrices || !isSum(position)) pages.at(-1)!.push(position)

  const figures = figuresOf(document, showsPrices)
  const title = (text: string, alignment?: 'right'): PdfCell => ({ text, alignment, bold: true, noWrap: true })
  const table = (rows: AnyRecord[], page: number): PdfBlock => ({
    layout: positionsLayout,
    // No bottom margin: if it exceeds the page, the generator adds another page.
    margin: [0, 20, 0, 0],
    pageBreak: page ? 'before' : undefined,
    table: {
      headerRows: 1,
      dontBreakRows: true,
      widths: ['auto', '*', ...figures.map(() => 'auto')],
      body: [
        [
          title(text('positionNumber')),
          title(text('description')),
          ...figures.map(({ name, unit }) => title([text(name), unit].filter(Boolean).join('/'), 'right')),
        ],
        ...rows.flatMap((position, index) => {
          const hasContent = rows.slice(index).some((row) => !isTitle(row))
          return positionRows(position, figures, options, isTitle(position) && hasContent ? TITLE : CONTENT)
        }),
      ],
    },
  })
  return {
    tables: pages.flatMap((rows, page) => (rows.length || pages.length === 1 ? [table(rows, page)] : [])),
    endsWithBreak: pages.length > 1 && !pages.at(-1)!.length,
  }
}

/** A column with numbers. */
interface Figure {
  name: Parameters<Text>[0]
  unit?: string
  of: (position: AnyRecord) => string
  /** Also shown in rows with a sum. */
  isTotal?: true
}

function figuresOf(document: ReportInput['document'], showsPrices: boolean): Figure[] {
  const currency = currencyOf(document)
  const amount: Figure = {
    name: 'amount',
    // A non-breaking space keeps amount and unit in one line.
    of: ({ amount, unit }) => [formatAmount(amount), unit].filter(Boolean).join('\u00a0'),
  }
  const price: Figure = {
    name: 'singlePrice',
    unit: currency,
    of: ({ singlePriceNet }) => formatNumber(singlePriceNet, { minimum: 2, maximum: MOST_DECIMALS }),
  }
  const discount: Figure = {
    name: 'discount',
    unit: '%',
    of: (position) => (hasDiscount(position) ? formatAmount(position.discount) : ''),
  }
  const total: Figure = {
    name: 'totalPrice',
    unit: currency,
    of: ({ insteadOfTotalPrice, totalPriceNet }) => insteadOfTotalPrice || formatNumber(totalPriceNet),
    isTotal: true,
  }
  if (!showsPrices) return [amount]
  return document.positionList.some(hasDiscount) ? [amount, price, discount, total] : [amount, price, total]
}

/** Marks for the blocks that `pageBreakBefore` must recognise. */
const TITLE = 1
const CONTENT = 2
const CONTINUATION = 3
const SUMS = 4
const CLOSING = 5

/** Keeps a title on the page of the first row below it, and a closing text on a page with the sums. */
const pageBreakBefore: PdfDefinition['pageBreakBefore'] = (
  { headlineLevel },
  { getFollowingNodesOnPage, getNodesOnNextPage },
) => {
  const follows = (level: number) => getFollowingNodesOnPage().some((node) => node.headlineLevel === level)
  if (headlineLevel === TITLE) return !follows(CONTENT)
  return headlineLevel === SUMS && !follows(CLOSING) && getNodesOnNextPage()[0]?.headlineLevel === CLOSING
}

function positionRows(
  position: AnyRecord,
  figures: Figure[],
  { showsInternalTexts }: PositionsOptions,
  headlineLevel: number,
): PdfCell[][] {
  const { number, longtext, internalText } = position
  const spoken = spokenRow(position)
  const bold = !!spoken?.isBold
  const [first, ...more] = partsOf(longtext ?? '').map((part): PdfBlock[] => (part ? [{ text: breakable(part) }] : []))
  if (showsInternalTexts && internalText)
    (more.at(-1) ?? first!).push({ text: breakable(internalText), fontSize: 6, margin: [0, 4, 0, 0] })
  return [
    // Each cell has the mark, because a page break only moves its own cell.
    [
      { text: number ?? '', bold, headlineLevel },
      { stack: first!, bold, headlineLevel },
      ...figures.map(({ of, isTotal }): PdfCell => {
        const isShown = !spoken || (isTotal && isSum(position))
        return { text: isShown ? of(position) : '', alignment: 'right', bold, headlineLevel }
      }),
    ],
    ...more.map((stack) => ['', { bold, headlineLevel: CONTINUATION, stack }, ...figures.map(() => '')]),
  ]
}

/** In lines. Longer descriptions can continue on the next page. */
const LONGEST_WHOLE = 30
const LINES_OF_A_PART = 5
const LETTERS_OF_A_LINE = 70

/** Divides a long description between its lines, because the generator never breaks a row if it fits on a page. */
function partsOf(text: string) {
  if (linesOf(text, LETTERS_OF_A_LINE) <= LONGEST_WHOLE) return [text]
  const parts: string[] = []
  for (const line of text.split('\n')) {
    const last = parts.at(-1)
    if (last !== undefined && linesOf(last, LETTERS_OF_A_LINE) < LINES_OF_A_PART) parts.push(`${parts.pop()}\n${line}`)
    else parts.push(line)
  }
  return parts
}

/** Long words, such as URLs, can break anywhere. Otherwise they would push the prices off the page. */
const breakable = (text: string): PdfText[] =>
  text.split(/(\S{40,})/).map((part, index) => (index % 2 ? { text: part, wordBreak: 'break-all' } : part))

const currencyOf = ({ currency }: AnyRecord) => getCurrencySymbol(currency?.name ?? '')

/** Empty for documents whose total the server does not calculate. */
function totals(document: ReportInput['document'], text: Text): PdfBlock[] {
  const { value } = document
  if (value === null || value === undefined) return []
  const rates = taxes(document.positionList)
  const total = rates.reduce((sum, { tax }) => sum + toCents(tax), toCents(value)) / 100
  const row = (label: string, amount: number, bold = false): PdfCell[] =>
    [label, `${formatNumber(amount)} ${currencyOf(document)}`].map((text) => ({ text, bold, alignment: 'right' }))
  return [
    {
      layout: totalsLayout,
      margin: [0, 40, 0, 0],
      table: {
        headerRows: 0,
        widths: ['*', 'auto'],
        body: [
          row(text('net'), value),
          ...rates.map(({ rate, net, tax }) =>
            row(text('vat', { rate: formatAmount(rate), net: `${formatNumber(net)} ${currencyOf(document)}` }), tax),
          ),
          row(text('gross'), total, true),
        ],
      },
    },
  ]
}

/**
 * The tax for each rate, rounded as printed, so that the lines add up to the total. Whole rates come first in ascending
 * order, because objects order integer keys that way.
 */
function taxes(positions: readonly AnyRecord[]) {
  const nets: Record<string, number> = {}
  for (const position of positions)
    if (position.vat > 0 && !spokenRow(position))
      nets[position.vat] = (nets[position.vat] ?? 0) + toCents(position.totalPriceNet ?? 0)
  return Object.entries(nets).map(([rate, net]) => ({
    rate: Number(rate),
    net: net / 100,
    tax: round((net * Number(rate)) / 100) / 100,
  }))
}

const toCents = (amount: number) => round(amount * 100)
/** Rounds half a cent away from zero. `toPrecision` removes floating-point errors first. */
const round = (value: number) => Math.sign(value) * Math.round(Number(Math.abs(value).toPrecision(14)))

function paymentTerms(document: AnyRecord, text: Text): PdfBlock[] {
  const { paymentDeadline: days, priceGroup } = document
  if (days === null || days === undefined) return []
  const discounts = [
    [document.skonto, document.skontoDurationDays],
    [document.skonto2, document.skontoDurationDays2],
  ].filter(([percent, days]) => percent && days)
  const terms = discounts.length
    ? [
        ...discounts.map(([percent, days], index) =>
          text(index ? 'secondCashDiscount' : 'cashDiscount', { percent: formatAmount(percent), days }),
        ),
        text(days ? 'otherwiseNet' : 'otherwiseWhole', { days }),
      ].join('')
    : text(!days ? 'payableNow' : priceGroup?.isGrossPrice ? 'payableGross' : 'payableNet', { days })
  return [{ margin: [0, 20, 0, 0], stack: [{ text: text('paymentTerms'), bold: true }, terms] }]
}

const signed = (name: string): PdfBlock => ({
  layout: positionsLayout,
  margin: [0, 50, 0, 0],
  unbreakable: true,
  table: {
    headerRows: 1,
    widths: ['auto'],
    body: [
      [{ image: 'signature', width: 150, alignment: 'center' }],
      // The picture contains the date.
      [{ text: name, alignment: 'center' }],
    ],
  },
})

/** Lines below the head and between the columns. */
const positionsLayout: PdfTableLayout = {
  hLineWidth: (line, { table }) => (line > 0 && line === table.headerRows ? 0.5 : 0),
  vLineWidth: (line, { table }) => (line > 0 && line < table.widths!.length ? 0.5 : 0),
  hLineColor: () => FAINT,
  vLineColor: () => FAINT,
  paddingLeft: (column) => (column ? 6 : 0),
  paddingRight: (column, { table }) => (column < table.widths!.length - 1 ? 6 : 0),
  paddingTop: (row, { table }) => (!row ? 4 : isContinuation(table.body[row]!) ? 0 : 12),
  paddingBottom: (row) => (row ? 0 : 4),
}
const isContinuation = ([, description]: PdfCell[]) =>
  isRecord(description) && 'headlineLevel' in description && description.headlineLevel === CONTINUATION

const totalsLayout: PdfTableLayout = {
  hLineWidth: () => 0,
  vLineWidth: () => 0,
  paddingLeft: (column) => (column ? 12 : 0),
  paddingRight: (column, { table }) => (column < table.widths!.length - 1 ? 12 : 0),
  paddingTop: () => 4,
  paddingBottom: () => 4,
}
