import { render, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { CustomFieldsProvider } from '../data/customFields.tsx'
import { useCustomFieldsContext } from '../data/customFieldsContext.ts'
import type { AnyRecord } from '../data/request.ts'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { useDataProvider } from '../data/useDataProvider.ts'
import { definedLists } from '../lists/definedLists.ts'
import { MailboxContentManagerContextProvider, useMailboxContentManager } from '../mail/mailbox/manager.tsx'
import type { ListDefinition } from '../tables/defineList.ts'
import { BasicTable } from '../tables/grid/BasicTable.tsx'
import { cardColumns, requestFields, widgetColumn, withCommonColumns } from '../tables/listColumns.ts'

const lists = await definedLists()

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
  Element.prototype.scrollTo = () => {}
})
afterAll(() => session.stop())

const withValues = (record: AnyRecord, replace: (value: unknown) => unknown): AnyRecord =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, name === 'id' ? value : replace(value)]))

function emptied(value: unknown): unknown {
  if (Array.isArray(value)) return []
  return value && typeof value === 'object' ? withValues(value as AnyRecord, emptied) : null
}

/** Swaps lists with single records, and texts with other values. */
function reshaped(value: unknown): unknown {
  if (Array.isArray(value)) return value[0] ?? {}
  if (value && typeof value === 'object') return [withValues(value as AnyRecord, reshaped)]
  return typeof value === 'string' ? value.length : String(value)
}

const variants: [(record: AnyRecord) => AnyRecord, isExpected: boolean][] = [
  [(record) => record, true],
  [(record) => withValues(record, () => null), true],
  [(record) => withValues(record, emptied), true],
  [({ id }) => ({ id }), true],
  [(record) => withValues(record, reshaped), false],
]

const folder = { mailbox: 'service', folder: 'inbox' }
const vars = { mailboxId: folder.mailbox, folderId: folder.folder }
const none: [] = []
const ignore = () => {}

function EveryColumn({ list, change }: { list: ListDefinition; change: (record: AnyRecord) => AnyRecord }) {
  const { entity, card } = list
  const { customFields } = useCustomFieldsContext()
  const added = list.useColumns?.() ?? []
  const common = withCommonColumns([...list.columns, ...added], customFields)
  const columns = common.filter((column) => column !== widgetColumn).map((column) => ({ ...column, hidden: false }))
  const request = { untyped: true, entity, data: requestFields(list, columns) } as const
  const { data } = useDataProvider({ ...request, ...(entity === 'mailboxContent' && { vars }) }, 3)
  const records = data.flatMap((record) => record ?? []).map(change)
  const table = { data: records, mode: 'client', isVirtual: false } as const
  return (
    <MailboxContentManagerContextProvider value={useMailboxContentManager(none, folder, ignore, ignore)}>
      <BasicTable {...table} columns={columns} />
      {card && <BasicTable {...table} columns={cardColumns(card, columns)} cardsView cardConfig={card} />}
    </MailboxContentManagerContextProvider>
  )
}

test.each(lists)('every column of $file shows any record', async ({ list }) => {
  const { calls } = vi.spyOn(console, 'error').mockImplementation(() => {}).mock
  const { wrapper: Session } = session
  const screen = (change: (record: AnyRecord) => AnyRecord) => (
    <Session>
      <CustomFieldsProvider entity={list.entity}>
        <EveryColumn list={list} change={change} />
      </CustomFieldsProvider>
    </Session>
  )
  const { container, rerender } = render(screen(variants[0]![0]))
  const countCells = () => container.querySelectorAll('[role=gridcell]').length
  // The first list also loads the code of all cells.
  await waitFor(() => expect(countCells()).toBeGreaterThan(list.columns.length), { timeout: 30_000 })
  const cells = countCells()
  for (const [change, isExpected] of variants) {
    rerender(screen(change))
    expect(countCells()).toBe(cells)
    // A broken cell shows a dash. That is right only for values that the server never sends.
    if (isExpected) expect(calls.flat().filter((part) => part instanceof Error)).toEqual([])
  }
})
