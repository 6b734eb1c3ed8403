import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { UserResourcePicker } from './UserResourcePicker.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
})
afterAll(() => session.stop())

test('names typed faster than the server answers are all chosen, and an unknown one stays in the field', async () => {
  const { wrapper: Session, sandbox } = session
  const chosen: number[][] = []
  function Page() {
    const [value, setValue] = useState([1])
    chosen.push(value)
    return <UserResourcePicker value={value} onChange={setValue} />
  }
  render(<Page />, { wrapper: Session })
  await screen.findByRole('treeitem', { name: /Richter/ })
  sandbox.faults.add({ on: 'searchContacts', delay: 100, times: 9 })
  const search = screen.getByRole('searchbox')
  await userEvent.type(search, 'Richter{Enter}')
  await userEvent.keyboard('Vogel{Enter}Zzyx{Enter}Neu')
  await waitFor(() => expect(search).toHaveProperty('value', 'Zzyx, Neu'), { timeout: 3000 })
  const names = chosen.at(-1)!.map((id) => sandbox.store(1).get('user', id)!.nachname)
  expect(names).toEqual(['Huber', 'Richter', 'Vogel'])
})
