import { render } from '@testing-library/react'
import type { ComponentType } from 'react'
import { expect, test } from 'vitest'
import type { CellProps } from '../columns.ts'
import { standardCells } from './cells.tsx'
import { alignmentOf } from './table.ts'

type CellType = keyof typeof standardCells

function textOf(type: CellType, value: unknown, cellParams: object = {}, record: object = {}, id = 'field') {
  const Cell = standardCells[type] as ComponentType<CellProps>
  const { container } = render(<Cell value={value} row={{ id: '1', original: record }} column={{ id, cellParams }} />)
  return container.textContent
}

const article = {
  netPrice: 10,
  netPrice2: 12.5,
  articlePrices: [
    {},
    {
      singlePriceList: [
        { priceGroupId: 1, price: 11 },
        { priceGroupId: 5, price: 9 },
      ],
    },
  ],
}
const bulk = {
  hasBulkPrices: true,
  bulkPriceList: [{ priceGroupId: 1, price: 3, bulkPriceTierItem: { name: 'ab 10' } }],
}

const group = { isGrouped: true }

test.each<[CellType, unknown, object?, object?, string?]>([
  ['Currency', 1234.5, { courseField: 'rate' }, { rate: 2 }, '2.469,00\u00a0€'],
  ['Currency', '12.50', {}, {}, '12,50\u00a0€'],
  ['Currency', 5, { currencyField: 'currency.code' }, { currency: { code: 'USD' } }, '5,00\u00a0$'],
  ['Currency', 5, { hideUnit: true }, {}, '5,00'],
  ['Currency', '0', {}, {}, ''],
  ['ArticleSinglePrice', null, { priceGroupId: 0 }, article, '10,00\u00a0€'],
  ['ArticleSinglePrice', null, { priceGroupId: 1 }, article, '11,00\u00a0€'],
  ['ArticleSinglePrice', null, { priceGroupId: 2 }, article, '12,50\u00a0€'],
  ['ArticleSinglePrice', null, { priceGroupId: 5 }, article, '9,00\u00a0€'],
  ['ArticleSinglePrice', null, { priceGroupId: 1 }, bulk, 'Staffel'],
  ['ArticleSinglePrice', null, { priceGroupId: 2 }, bulk, ''],
  ['Date', '2024-03-05T14:07:09+01:00', { format: 'dd.MM.yyyy' }, {}, '05.03.2024'],
  ['Date', null, {}, {}, ''],
  ['Time', 16, { convertTo: 'days' }, {}, '2'],
  ['Time', 12.5, { convertTo: 'hours' }, {}, '12,5'],
  ['Time', null, { convertTo: 'days' }, {}, ''],
  ['RequiredTime', 2, { convertTo: 'hours' }, {}, '16'],
  ['RequiredTime', null, { convertTo: 'hours' }, {}, ''],
  ['Enumeration', 'APPROVED', { of: 'permitStatus' }, {}, 'Genehmigt'],
  ['Enumeration', 'EMPTY', { of: 'permitStatus' }, {}, ''],
  ['FileIcon', 'offer.final.pdf', {}, {}, 'PDF'],
  ['FileIcon', '', {}, {}, 'BIN'],
  [
    'ArrayCell',
    null,
    { accessorKey: 'tags.name', separator: ' | ' },
    { tags: [{ name: 'b' }, { name: null }, { name: 'a' }] },
    'a | b',
  ],
  ['ArrayCell', null, { accessorKey: 'tags.name' }, {}, ''],
  ['Text', '<p>A &amp; B</p><p>C</p>', { removeHtmlTags: true }, {}, 'A & B C'],
  ['Text', 'An Anna <a@b.example>', { removeHtmlTags: true }, {}, 'An Anna <a@b.example>'],
  ['Text', '<b>as it is</b>', {}, {}, '<b>as it is</b>'],
  ['Text', 0.9255, {}, {}, '0,9255'],
  ['Text', 10001, {}, {}, '10001'],
  // The header of a group shows text instead of icons, buttons and empty cells.
  ['Text', '<p>Die Anlage <b>steht</b>.</p>', { removeHtmlTags: true }, group, 'Die Anlage steht.'],
  ['Currency', '0', {}, group, '0,00\u00a0€'],
  ['Checkbox', 'Nein', {}, group, 'Nein'],
  ['Enumeration', 'EMPTY', { of: 'permitStatus' }, group, 'Ohne'],
  ['ArticleKind', 'NORMAL', {}, group, 'Normal'],
  ['FileIcon', 'offer.pdf', {}, group, 'offer.pdf'],
  ['Custom', 'false', { fieldType: 'CHECK' }, group, 'Nein'],
  ['Custom', '"Rot"', { fieldType: 'COMBO' }, group, 'Rot'],
])('%s shows %j (%j)', (type, value, cellParams, record, text) => {
  expect(textOf(type, value, cellParams, record)).toBe(text)
})

test('figures stand right unless a column says otherwise', () => {
  expect(alignmentOf({ cellType: 'Currency' })).toBe('right')
  expect(alignmentOf({ cellType: 'Date' })).toBe('left')
  expect(alignmentOf({ alignment: 'center', cellType: 'Currency' })).toBe('center')
})
