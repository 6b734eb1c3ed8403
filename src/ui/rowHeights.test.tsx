import { act, render } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { RowMeasurer, useRowMeasurerContext } from './rowHeights.tsx'

it('knows the heights that rows have told, and tells of each change once', () => {
  const onResize = vi.fn()
  let measure: ReturnType<typeof useRowMeasurerContext>['measure'] = () => {}
  function Row() {
    measure = useRowMeasurerContext().measure
    return null
  }
  const heights = (getRowHeight: (index: number) => number) => [0, 1].map(getRowHeight).join()
  const { container } = render(
    <RowMeasurer estimatedRowHeight={30} onResize={onResize}>
      {({ getRowHeight }) => (
        <>
          {heights(getRowHeight)}
          <Row />
        </>
      )}
    </RowMeasurer>,
  )
  act(() => measure({ index: 1, height: 50 }))
  act(() => measure({ index: 1, height: 50 }))
  expect([container.textContent, onResize.mock.calls.length]).toEqual(['30,50', 2])
})
