import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestSession, type TestSession } from '../../data/testSession.tsx'
import { DialogsProvider } from '../../ui/layers/dialogs.tsx'
import { EmailTemplateButtonProvider, useEmailTemplateButton } from './EmailTemplateButton.tsx'

const { found, openMask } = vi.hoisted(() => ({ found: vi.fn(), openMask: vi.fn() }))
vi.mock('./useEmailTemplates.ts', () => ({ useEmailTemplates: () => ({ templates: found(), pending: false }) }))
vi.mock('../../ui/screens/useMaskModal.tsx', () => ({ useMaskModal: () => openMask }))

let session: TestSession
beforeEach(async () => {
  session = await startTestSession()
})
afterEach(async () => {
  cleanup()
  vi.clearAllMocks()
  await session.stop()
})

const template = (name: string, eMailTemplateKind = 'KEINE', languageCode = 0) => ({
  id: name,
  name,
  eMailTemplateKind,
  languageCode,
})
const Buttons = () => {
  const { emailTempaltePickerFieldRef, onClick, onArrowClick } = useEmailTemplateButton()
  return (
    <>
      <button type="button" ref={emailTempaltePickerFieldRef as never} onClick={onClick}>
        Knopf
      </button>
      <button type="button" onClick={onArrowClick}>
        Pfeil
      </button>
    </>
  )
}

it.each([
  ['the only template at once', 'Knopf', {}, [template('A')], 'A'],
  ['the only template at once, by the arrow too', 'Pfeil', {}, [template('A')], 'A'],
  ['a choice between it and none', 'Pfeil', { noTemplate: true }, [template('A')], 'list'],
  ['a choice among several', 'Knopf', {}, [template('B'), template('A')], 'list'],
  [
    'the first by its kind and name',
    'Knopf',
    { isSplit: true },
    [template('A'), template('C', 'TICKET'), template('B', 'TICKET')],
    'B',
  ],
  [
    'an empty mail where there is no template in the main language',
    'Knopf',
    {},
    [template('A', 'KEINE', 1)],
    undefined,
  ],
] as const)('A click begins with %s', async (_, button, props, templates, expected) => {
  found.mockReturnValue(templates)
  const getEmailParams = vi.fn(async () => ({ params: { receivers: '[]' } }))
  render(
    <DialogsProvider>
      <EmailTemplateButtonProvider kind={['TICKET', 'KEINE']} getEmailParams={getEmailParams} {...props}>
        <Buttons />
      </EmailTemplateButtonProvider>
    </DialogsProvider>,
    { wrapper: session.wrapper },
  )
  fireEvent.click(await screen.findByText(button))
  if (expected === 'list') {
    expect(await screen.findByText('E-Mail-Vorlagen')).toBeTruthy()
    return expect(openMask).not.toHaveBeenCalled()
  }
  await waitFor(() => expect(openMask).toHaveBeenCalled())
  const { emailTemplate, receivers } = openMask.mock.calls[0]![0].params
  expect(emailTemplate && JSON.parse(emailTemplate).name).toBe(expected)
  expect(receivers).toBe('[]')
})

it('No mail is begun where the record refuses', async () => {
  found.mockReturnValue([])
  const getEmailParams = vi.fn(async () => undefined)
  render(
    <DialogsProvider>
      <EmailTemplateButtonProvider kind={['KEINE']} getEmailParams={getEmailParams}>
        <Buttons />
      </EmailTemplateButtonProvider>
    </DialogsProvider>,
    { wrapper: session.wrapper },
  )
  fireEvent.click(await screen.findByText('Knopf'))
  await waitFor(() => expect(getEmailParams).toHaveBeenCalledTimes(1))
  expect(openMask).not.toHaveBeenCalled()
})
