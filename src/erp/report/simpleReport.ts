import { DateTime } from 'luxon'
import type { SimpleReportConf } from '../../core/settings/catalogue.ts'
import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { formatNumber, getCurrencySymbol } from '../../i18n/numbers.ts'
import { clamp } from '../../lib/numbers.ts'
import { type DocumentKind } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { isPageBreak } from '../positions/kinds.ts'
import type { PdfBlock, PdfCell, PdfColumns, PdfDefinition, PdfTableLayout, PdfText } from './pdf/blocks.ts'
import { reportTexts } from './reportTexts.ts'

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

/** The definition of the PDF that is made in the browser. */
export function simpleReport(input: ReportInput): PdfDefinition {
  const { kind, document, conf, sender, head, closing, logo, signature } = input
  const text = reportTexts(document)
  const { number, date } = recordKinds[kind]
  const showsPrices = conf.positionShowPrices && kind !== 'deliveryNote'
  const address = document.additionalAddress1Text || document.businessPartnerText
  return {
    pageMargins: [conf.pageMarginLeft, conf.pageMarginTop, conf.pageMarginRight, conf.pageMarginBottom].map((margin) =>
      clamp(margin, 0, LARGEST_MARGIN),
    ) as [number, number, number, number],
    defaultStyle: { fontSize: 8 },
    // Defined once by name, because every page repeats the head.
    images: { ...(logo && { logo }), ...(signature && { signature: signature.picture }) },
    header: {
      margin: [
        conf.headerMarginLeft || 50,
        conf.headerMarginTop || 30,
        conf.headerMarginRight || 50,
        conf.headerMarginBottom,
      ],
      columns: [
        { text: '', width: '*' },
        // The logo must fit into the top margin: the generator does not print what exceeds it.
        {
          width: 'auto',
          stack: logo ? [{ image: 'logo', fit: [conf.logoWidth || 150, logoHeight(conf)] }] : [],
        },
      ],
    },
    footer: {
      margin: [
        conf.footerMarginLeft || 50,
        conf.footerMarginTop || 30,
        conf.footerMarginRight || 50,
        conf.footerMarginBottom,
      ],
      fontSize: 6,
      // Copied, because the generator changes its input, which belongs to the settings.
      columns: conf.footerColumns.filter(isRecord).map((column) => ({ text: '', ...structuredClone(column) })),
    },
    content: [
      {
        bold: true,
        margin: [0, 35, 0, 50],
        stack: [{ text: sender, color: FAINT, fontSize: 8, margin: [0, 0, 0, 5] }, ...(address ? [address] : [])],
      },
      { text: `${text(kind)} ${document[number] ?? ''}`, fontSize: 12, bold: true, margin: [0, 0, 0, 20] },
      facts({ text, document, conf, date: formatDate(document[date]) }),
      ...(conf.metaShowHeaderText && head ? [{ stack: head }] : []),
      ...positions(document, text, { showsPrices, showsInternalTexts: conf.positionShowAdditionalText }),
      ...(showsPrices ? [...totals(document, text), ...paymentTerms(document, text)] : []),
      ...(conf.metaShowFooterText && closing ? [{ stack: closing }] : []),
      ...(signature ? [signed(signature.name)] : []),
    ],
  }
}

type Text = ReturnType<typeof reportTexts>

const logoHeight = ({ pageMarginTop, headerMarginTop, headerMarginBottom }: SimpleReportConf) =>
  Math.max(1, pageMarginTop - (headerMarginTop || 30) - headerMarginBottom)

const FAINT = '#aaa'
const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null
const formatDate = (date: string | null | undefined) => {
  const read = DateTime.fromISO(date ?? '')
  return read.isValid ? read.toFormat('dd.MM.yyyy') : ''
}
/** Shows up to six decimals, because amounts can also be weights and lengths. */
const formatAmount = (amount: number | null | undefined) => formatNumber(amount, { minimum: 0, maximum: 6 })

interface FactsInput {
  text: Text
  document: AnyRecord
  conf: SimpleReportConf
  date: string
}

function facts({ text, document, conf, date }: FactsInput): PdfColumns {
  const { businessPartnerContactCombined: partner, user } = document
  const clientNumber = partner?.businessPartner?.data?.number
  const fact = (isShown: unknown, name: Parameters<Text>[0], value: unknown, more?: object) =>
    isShown ? [{ width: '*', stack: [`${text(name)}:`, String(value ?? '')], ...more }] : []
  return {
    fontSize: 6,
    bold: true,
    margin: [0, 0, 0, 10],
    columns: [
      fact(conf.metaShowClientNumber && clientNumber, 'clientNumber', clientNumber),
      fact(conf.metaShowContact, 'contact', user?.displayName),
      fact(conf.metaShowPhoneNumber, 'phoneNumber', user?.phoneNumber),
      fact(conf.metaShowEMail, 'eMail', user?.eMail),
      fact(conf.metaShowDate, 'date', date, { alignment: 'right' }),
    ].flat(),
  }
}

/** Rows with a text or a sum. All other rows are sold items. */
const spokenRows: Partial<Record<ErpPositionsArt, { isBold?: true; hasTotal?: true }>> = {
  TITEL: { isBold: true },
  TITEL_INTERN: { isBold: true },
  TITEL_OHNE_NUMMER: { isBold: true },
  UMWANDLUNGSHISTORIE: { isBold: true },
  TITELSUMME: { isBold: true, hasTotal: true },
  TEXTZEILE: {},
  ZWISCHENSUMME: { hasTotal: true },
}
const spokenRow = ({ positionKind }: AnyRecord) => spokenRows[positionKind as ErpPositionsArt]

interface PositionsOptions {
  showsPrices: boolean
  showsInternalTexts: boolean
}

/** A table for the positions, and another one after each page break. */
function positions(document: ReportInput['document'], text: Text, options: PositionsOptions): PdfBlock[] {
  const pages: AnyRecord[][] = [[]]
  for (const position of document.positionList)
    if (isPageBreak(position)) pages.push([])
    else pages.at(-1)!.push(position)

  const { showsPrices } = options
  const currency = currencyOf(document)
  const title = (text: string, alignment?: 'right'): PdfCell => ({ text, alignment, bold: true, noWrap: true })
  const titles = () => [
    title(text('positionNumber')),
    title(text('description')),
    title(text('amount'), 'right'),
    ...(showsPrices
      ? [title(`${text('singlePrice')}/${currency}`, 'right'), title(`${text('totalPrice')}/${currency}`, 'right')]
      : []),
  ]
  return pages.flatMap((rows, page): PdfBlock[] => {
    const pageBreak = page ? ('before' as const) : undefined
    // Without rows there is only the page break, and no table with a lone head.
    if (!rows.length && pages.length > 1) return page ? [{ text: '', pageBreak }] : []
    return [
      {
        layout: positionsLayout,
        margin: [0, 20, 0, 20],
        pageBreak,
        table: {
          headerRows: 1,
          widths: ['auto', '*', 'auto', ...(showsPrices ? ['auto', 'auto'] : [])],
          body: [titles(), ...rows.map((position) => positionRow(position, options))],
        },
      },
    ]
  })
}

function positionRow(position: AnyRecord, { showsPrices, showsInternalTexts }: PositionsOptions): PdfCell[] {
  const { number, longtext, internalText, amount, unit, singlePriceNet, totalPriceNet, insteadOfTotalPrice } = position
  const spoken = spokenRow(position)
  const bold = !!spoken?.isBold
  const texts: PdfBlock[] = []
  if (longtext) texts.push({ text: breakable(longtext) })
  if (showsInternalTexts && internalText)
    texts.push({ text: breakable(internalText), fontSize: 6, margin: [0, 4, 0, 0] })
  const figure = (isShown: boolean, text: string): PdfCell => ({ text: isShown ? text : '', alignment: 'right', bold })
  return [
    { text: number ?? '', bold },
    { bold, stack: texts },
    figure(!spoken, [formatAmount(amount), unit].filter(Boolean).join(' ')),
    ...(showsPrices
      ? [
          figure(!spoken, formatNumber(singlePriceNet)),
          figure(!spoken || !!spoken.hasTotal, insteadOfTotalPrice || formatNumber(totalPriceNet)),
        ]
      : []),
  ]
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
      margin: [0, 20, 0, 20],
      // Keeps the totals on one page.
      unbreakable: true,
      table: {
        headerRows: 0,
        widths: ['*', 'auto'],
        body: [
          row(text('net'), value),
          ...rates.map(({ rate, tax }) => row(`${text('vat')} ${formatAmount(rate)}%`, tax)),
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
    tax: round((net * Number(rate)) / 100) / 100,
  }))
}

const toCents = (amount: number) => round(amount * 100)
/** Rounds half a cent away from zero. `toPrecision` removes floating-point errors first. */
const round = (value: number) => Math.sign(value) * Math.round(Number(Math.abs(value).toPrecision(14)))

function paymentTerms({ paymentDeadline, priceGroup }: AnyRecord, text: Text): PdfBlock[] {
  if (paymentDeadline === null || paymentDeadline === undefined) return []
  const terms = text(priceGroup?.isGrossPrice ? 'payableGross' : 'payableNet')
  return [{ stack: [{ text: text('paymentTerms'), bold: true }, terms.replace('{{days}}', String(paymentDeadline))] }]
}

const signed = (name: string): PdfBlock => ({
  layout: positionsLayout,
  margin: [0, 50, 0, 20],
  unbreakable: true,
  table: {
    headerRows: 1,
    widths: ['auto'],
    body: [
      [{ image: 'signature', width: 150, alignment: 'center' }],
      [{ text: `${DateTime.now().toFormat('dd.MM.yyyy')}, ${name}`, alignment: 'center' }],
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
  paddingTop: (row) => (row ? 12 : 4),
  paddingBottom: (row) => (row ? 0 : 4),
}

const totalsLayout: PdfTableLayout = {
  hLineWidth: () => 0,
  vLineWidth: () => 0,
  paddingLeft: (column) => (column ? 12 : 0),
  paddingRight: (column, { table }) => (column < table.widths!.length - 1 ? 12 : 0),
  paddingTop: () => 4,
  paddingBottom: () => 4,
}
