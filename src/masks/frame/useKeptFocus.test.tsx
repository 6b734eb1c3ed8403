import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { Chip, ChipList } from '../../ui/look/Chip.tsx'
import { useKeptFocus } from './useKeptFocus.ts'

function Invitation({ delay }: { delay?: number }) {
  const [people, setPeople] = useState(['Anna', 'Bernd'])
  const remove = (person: string) => setPeople((before) => before.filter((other) => other !== person))
  return (
    <form {...useKeptFocus()}>
      <input aria-label="Betreff" />
      <div>
        {people.length > 0 ? (
          <PickerTargetButton
            label="Teilnehmer"
            value={
              <ChipList>
                {people.map((person) => (
                  <Chip
                    key={person}
                    label={person}
                    handleDelete={() => (delay ? void setTimeout(() => remove(person), delay) : remove(person))}
                  />
                ))}
              </ChipList>
            }
          />
        ) : (
          <button type="button">Einladen</button>
        )}
      </div>
    </form>
  )
}

it.each([undefined, 20])('stays in the field of a removed chip, or in what replaces the field', async (delay) => {
  render(<Invitation delay={delay} />)
  await userEvent.click(screen.getByLabelText('Entfernen: Anna'))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: /^Teilnehmer/ })))
  await userEvent.click(screen.getByLabelText('Entfernen: Bernd'))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('Einladen')))
})

it('does not return from a field that the user has chosen meanwhile', async () => {
  render(<Invitation delay={20} />)
  await userEvent.click(screen.getByLabelText('Entfernen: Anna'))
  await userEvent.type(screen.getByLabelText('Betreff'), 'Besuch')
  await waitFor(() => expect(screen.queryByText('Anna')).toBeNull())
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(document.activeElement).toBe(screen.getByLabelText('Betreff'))
})
