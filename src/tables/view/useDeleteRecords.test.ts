import { renderHook } from '@testing-library/react'
import { createElement, type PropsWithChildren } from 'react'
import { expect, test, vi } from 'vitest'
import type { DeleteDialogConfig } from '../../ui/layers/deleteDialog.ts'
import { createTable } from '../grid/table.ts'
import { TableContext } from '../grid/useTable.tsx'
import { useDeleteRecords } from './useDeleteRecords.ts'

const asked: DeleteDialogConfig[] = []
const told: unknown[] = []
let answer: 'delete' | 'close' = 'delete'
vi.mock('../../ui/layers/deleteDialog.ts', () => ({
  useDeleteDialog: () => ({
    showDeleteDialog: async (config: DeleteDialogConfig) => {
      asked.push(config)
      return config.type === 'confirm' ? answer : 'close'
    },
  }),
}))
vi.mock('../../ui/layers/dialogs.tsx', () => ({
  useDialogs: () => ({ alert: async ({ description }: { description: string }) => told.push(description) }),
}))

const table = createTable({ data: [1, 2, 3].map((id) => ({ id })) })

const deleteRecords: ReturnType<typeof useDeleteRecords> = (...request) => {
  asked.length = told.length = 0
  table.setSelectedRows(request[1].map(String))
  const wrapper = ({ children }: PropsWithChildren) => createElement(TableContext, { value: table }, children)
  return renderHook(useDeleteRecords, { wrapper }).result.current(...request)
}

test('refuses to delete more records than the limit', async () => {
  const handler = vi.fn()
  await deleteRecords({ handler, maxCount: 2 }, [1, 2, 3])
  expect(asked).toEqual([{ type: 'tooMany', maxCount: 2 }])
  expect(handler).not.toHaveBeenCalled()
})

test('asks once for several records, and deletes nothing if the user cancels', async () => {
  const handler = vi.fn()
  answer = 'close'
  await deleteRecords({ handler, maxCount: 2 }, [1, 2])
  expect(asked).toEqual([{ type: 'confirm', ids: [1, 2], signal: expect.anything() }])
  expect(handler).not.toHaveBeenCalled()
})

test('deletes nothing if a record was deselected while the question was open', async () => {
  const handler = vi.fn()
  answer = 'delete'
  const deleting = deleteRecords({ handler }, [1, 2])
  table.setSelectedRows(['1'])
  await deleting
  expect(asked).toMatchObject([{ signal: { aborted: true } }])
  expect(handler).not.toHaveBeenCalled()
})

test('asks for each record if there is a guard, and shows what the server refused', async () => {
  const refused = [{ id: 3, message: 'Hat offene Rechnungen', type: 'ERROR' }]
  const handler = vi.fn(async () => ({ deleted: [1], refused }))
  const canDeleteEntity = (id: number | string) =>
    id === 2 ? { value: false, preventMessage: 'Ist abgeschlossen' } : { value: true }
  answer = 'delete'
  await deleteRecords({ handler, canDeleteEntity }, [1, 2, 3])
  expect(asked).toEqual([
    { type: 'confirm', ids: [1], signal: expect.anything() },
    { type: 'prevent', preventMessage: 'Ist abgeschlossen' },
    { type: 'confirm', ids: [3], signal: expect.anything() },
  ])
  expect(handler).toHaveBeenCalledExactlyOnceWith([1, 3])
  expect(told).toEqual(['Gelöscht: 1. Nicht gelöscht: 1.\nHat offene Rechnungen'])
})
