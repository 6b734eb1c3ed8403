import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import type { Editor } from './kit.ts'
import { textBuildingBlocks } from './TextBuildingBlocks.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('the search finds a text module in a closed group, and its markup is inserted as text', async () => {
  session.sandbox.controls.put('textBuildingBlock', {
    code: 999,
    name: 'Frist',
    text: 'Lieferzeit < 2 Wochen\n<b>A & B</b>',
    grCode: 1,
  })
  const insert = vi.fn<Editor['insert']>()
  const { Chooser } = textBuildingBlocks
  render(<Chooser edit={(change) => change({ insert } as unknown as Editor)} />, { wrapper: session.wrapper })
  await screen.findByRole('button', { name: 'Angebote' })
  expect(screen.queryByRole('button', { name: 'Frist' })).toBeNull()
  // Phones add a blank to a suggested word.
  await userEvent.type(screen.getByRole('searchbox'), 'frist ')
  await userEvent.click(await screen.findByRole('button', { name: 'Frist' }))
  expect(insert).toHaveBeenCalledWith('Lieferzeit &lt; 2 Wochen<br>&lt;b&gt;A &amp; B&lt;/b&gt;')

  // After clearing the search, the group stays open with all its text modules.
  await userEvent.clear(screen.getByRole('searchbox'))
  await screen.findByRole('button', { name: 'Zahlungsplan' })
})

test('a text module without a group is offered, too', async () => {
  session.sandbox.controls.put('textBuildingBlock', { code: 998, name: 'Messetermin', text: 'Halle 5' })
  const { Chooser } = textBuildingBlocks
  render(<Chooser edit={() => {}} />, { wrapper: session.wrapper })
  await screen.findByRole('button', { name: 'Messetermin' })
  await userEvent.type(screen.getByRole('searchbox'), 'fris')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Messetermin' })).toBeNull())
})
