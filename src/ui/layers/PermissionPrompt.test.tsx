import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { PermissionPrompt, type PermissionPromptState } from './PermissionPrompt.tsx'

it.each<[PermissionPromptState | undefined, string[]]>([
  [undefined, ['reject', 'grant']],
  ['DENIED', ['cancel']],
  ['FAILED', ['cancel']],
  ['RESOURCE_UNAUTHORIZED', ['cancel']],
])('the state %s offers %o', async (state, answers) => {
  const accept = vi.fn()
  const cancel = vi.fn()
  const props = { open: true, type: 'clipboardCustomer', accept, cancel, onClose: vi.fn() } as const
  render(<PermissionPrompt {...props} state={state} />)
  const [, ...buttons] = screen.getAllByRole('button')
  expect(buttons).toHaveLength(answers.length)
  await userEvent.click(buttons.at(-1)!)
  expect([accept.mock.calls.length, cancel.mock.calls.length]).toEqual(answers.length > 1 ? [1, 0] : [0, 1])
})
