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
  ['the only template', 'Knopf', {}, [template('A')], 'A'],
  ['the only template, also by the arrow', 'Pfeil', {}, [template('A')], 'A'],
  ['a choice between the template and none', 'Pfeil', { noTemplate: true }, [template('A')], 'list'],
  ['a choice of several templates', 'Knopf', {}, [template('B'), template('A')], 'list'],
  [
    'the first template by kind and name',
    'Knopf',
    { isSplit: true },
    [template('A'), template('C', 'TICKET'), template('B', 'TICKET')],
    'B',
  ],
  ['an empty mail if no template has the main language', 'Knopf', {}, [template('A', 'KEINE', 1)], undefined],
] as const)('a click starts with %s', async (_, button, props, templates, expected) => {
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

it('starts no mail if the record refuses', async () => {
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
