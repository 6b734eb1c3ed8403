import { renderHook } from '@testing-library/react'
import { useLayoutEffect } from 'react'
import { expect, test } from 'vitest'
import { useIsMeant } from './doubleClicks.ts'

test('a click is not meant for a record that has just moved under the mouse, however soon it arrives', () => {
  const answers: boolean[] = []
  const { rerender } = renderHook(
    ({ shown }) => {
      const isMeant = useIsMeant(shown)
      useLayoutEffect(() => {
        answers.push(isMeant())
      }, [shown, isMeant])
    },
    { initialProps: { shown: 'first' } },
  )
  rerender({ shown: 'second' })
  expect(answers).toEqual([true, false])
})
