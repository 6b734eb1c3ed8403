import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useEffect, useState } from 'react'
import { createMemoryRouter, Link, RouterProvider } from 'react-router'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { LayerNavigation } from '../layers/layers.tsx'
import { NavigationOverlay } from './NavigationOverlay.tsx'
import { type HistoryStack, StackProvider, useHistoryStack, type ViewStackItem } from './StackProvider.tsx'

let bag: ReturnType<typeof useHistoryStack>
const Spy = () => {
  const stack = useHistoryStack()
  useEffect(() => {
    bag = stack
  })
  return null
}
const item = (title: string): ViewStackItem => ({ title, view: title })
const titles = () => bag.stack.map(({ title }) => title).join()
const first = item('a')
const onClose = vi.fn()
const inRouter = (element: ReactNode) => {
  const page = (
    <>
      <LayerNavigation />
      {element}
    </>
  )
  const router = createMemoryRouter([{ path: '*', element: page }], { initialEntries: ['/list', '/list/7'] })
  return { router, ...render(<RouterProvider router={router} />) }
}
/** Runs moves one after another, each with the current stack. */
const move = async (...moves: ((stack: HistoryStack) => unknown)[]) => {
  for (const step of moves) await act(async () => step(bag))
}
beforeEach(() => void onClose.mockClear())

describe('the views of a stack', () => {
  beforeEach(() => {
    render(
      <StackProvider initialView={first} onClose={onClose}>
        <Spy />
      </StackProvider>,
    )
  })

  it('keeps the views above after a step back, with their state, until the next push', async () => {
    await move(
      ({ go }) => go(item('b')),
      ({ go }) => go(item('c')),
      ({ setCurrentViewState }) => setCurrentViewState<number>('id', 7),
      ({ goBack }) => goBack(0),
    )
    expect([titles(), bag.currentStackIndex, bag.direction]).toEqual(['a,b,c', 0, 'pop'])
    expect(bag.getCurrentViewState('id', 2)).toBe(7)

    await move(({ go }) => go(item('d')))
    expect([titles(), bag.current?.title, bag.direction]).toEqual(['a,d', 'd', 'push'])
    expect(bag.getCurrentViewState('id', 2)).toBeUndefined()
  })

  it('stays at the first view if there is nothing to go back to', async () => {
    await move(({ goBack }) => goBack())
    expect(bag.currentStackIndex).toBe(0)
    expect(onClose).not.toHaveBeenCalled()
  })

  it('does not render when a form sets the same title again', async () => {
    await move(({ updateCurrent }) => updateCurrent((old) => ({ ...old, subTitle: 'Müller' })))
    const { stack } = bag
    await move(({ updateCurrent }) => updateCurrent((old) => ({ ...old, subTitle: 'Müller' })))
    expect(bag.stack).toBe(stack)
    expect(bag.current).toEqual({ ...first, subTitle: 'Müller' })
  })
})

it('resets for another first view', () => {
  const showing = (view: ViewStackItem) => (
    <StackProvider initialView={view}>
      <Spy />
    </StackProvider>
  )
  const { rerender } = render(showing(first))
  act(() => bag.setLocalState('x', 1))
  rerender(showing(item('z')))
  expect([titles(), bag.getLocalState('x')]).toEqual(['z', undefined])
})

describe('a view that objects', () => {
  const objection = vi.fn<() => boolean>()
  const stack = (
    <StackProvider initialView={first} onClose={onClose}>
      <Spy />
      <Link to="/elsewhere">elsewhere</Link>
    </StackProvider>
  )

  it.each(['go', 'goBack', 'close'] as const)('is asked before %s until it agrees', async (name) => {
    inRouter(stack)
    const moved = () => onClose.mock.calls.length + bag.stack.length + (bag.direction === 'pop' ? 1 : 0)
    const before = moved()
    await move(({ setObjectionListener }) => setObjectionListener(objection.mockReturnValue(false)))
    await move((now) => now[name](item('b') as never))
    expect(moved()).toBe(before)
    objection.mockReturnValue(true)
    await move((now) => now[name](item('b') as never))
    expect(moved()).toBe(before + 1)
    objection.mockClear()
    await move((now) => now[name](item('c') as never))
    expect(objection).not.toHaveBeenCalled()
  })

  it('is asked before links and steps back, but not if the path stays the same', async () => {
    const { router } = inRouter(stack)
    await move(({ setObjectionListener, confirm }) => setObjectionListener(() => confirm('Wirklich?')))
    await act(() => router.navigate('/list/7?tab=2'))
    expect(router.state.location.search).toBe('?tab=2')
    expect(screen.queryByRole('dialog')).toBeNull()

    await userEvent.click(screen.getByText('elsewhere'))
    await userEvent.click(await screen.findByRole('button', { name: 'Fortfahren' }))
    expect(router.state.location.pathname).toBe('/list/7')

    await act(() => router.navigate(-2))
    await screen.findByText('Wirklich?')
    await userEvent.keyboard('{Escape}')
    expect(router.state.location.pathname).toBe('/list/7')

    await act(() => router.navigate(-2))
    await userEvent.click(await screen.findByRole('button', { name: 'Verwerfen' }))
    await waitFor(() => expect(router.state.location.pathname).toBe('/list'))
  })

  it('is asked before the tab closes, until the changes are saved', async () => {
    inRouter(stack)
    const unload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
    expect(unload()).toBe(true)
    await move(({ setObjectionListener }) => setObjectionListener(objection))
    expect(unload()).toBe(false)
    await move(({ setObjectionListener }) => setObjectionListener(null))
    expect(unload()).toBe(true)
  })

  it('is asked even if it is below another one', async () => {
    const asked: string[] = []
    const Objector = ({ name }: { name: string }) => {
      const { setObjectionListener } = useHistoryStack()
      useState(() =>
        queueMicrotask(() =>
          setObjectionListener(() => {
            asked.push(name)
            return name === 'upper'
          }),
        ),
      )
      return null
    }
    const { router } = inRouter(
      <StackProvider>
        <Objector name="lower" />
        <StackProvider>
          <Objector name="upper" />
        </StackProvider>
      </StackProvider>,
    )
    await act(async () => {})
    await act(() => router.navigate('/elsewhere'))
    expect(asked).toEqual(['upper', 'lower'])
    expect(router.state.location.pathname).toBe('/list/7')
  })

  it('answers a question with "no" when a second one replaces it', async () => {
    inRouter(stack)
    let answer: Promise<boolean> | undefined
    await move(
      ({ confirm }) => void (answer = confirm('first')),
      ({ confirm }) => void confirm('second'),
    )
    expect(await answer).toBe(false)
    expect(screen.getByText('second')).toBeTruthy()
  })

  it('closes the question when the changes have been saved', async () => {
    inRouter(stack)
    let answer: Promise<boolean> | undefined
    await move(({ confirm }) => void (answer = confirm('Wirklich?')))
    expect(screen.getByText('Wirklich?')).toBeTruthy()
    await move(({ setObjectionListener }) => setObjectionListener(null))
    expect(await answer).toBe(false)
    await waitFor(() => expect(screen.queryByText('Wirklich?')).toBeNull())
  })
})

it('moves the focus into the drawer, closes with Escape and returns the focus', async () => {
  const view = { title: 'Kunde', view: <input aria-label="Name" /> }
  const Page = () => {
    const [open, setOpen] = useState(false)
    return (
      <>
        <button type="button" onClick={() => setOpen(true)}>
          open
        </button>
        <NavigationOverlay open={open} close={() => setOpen(false)} initialView={view} withBreadcrumbs />
      </>
    )
  }
  inRouter(<Page />)
  await userEvent.click(screen.getByText('open'))
  const drawer = screen.getByRole('dialog', { name: 'Kunde' })
  expect(drawer.contains(document.activeElement)).toBe(true)
  await userEvent.keyboard('{Escape}')
  await waitFor(() => expect(document.activeElement).toBe(screen.getByText('open')))
})

it('lets Shift+Tab go from the first control to the last visible one', async () => {
  const controls = (
    <>
      <input aria-label="Name" />
      <input aria-label="Ort" />
      <div hidden>
        <input aria-label="on another tab" />
      </div>
    </>
  )
  inRouter(<NavigationOverlay open close={onClose} initialView={{ title: 'Kunde', view: controls }} />)
  for (const start of [screen.getByRole('dialog'), screen.getByLabelText('Name')]) {
    act(() => start.focus())
    await userEvent.tab({ shift: true })
    expect(document.activeElement).toBe(screen.getByLabelText('Ort'))
  }
})

it('ignores clicks beside a drawer that is still sliding in, but not Escape', async () => {
  const view = { title: 'Kunde', view: <input aria-label="Name" /> }
  inRouter(<NavigationOverlay open close={onClose} initialView={view} />)
  const beside = screen.getByRole('dialog').parentElement!.firstElementChild!
  const name = screen.getByLabelText('Name')
  const sliding = vi.spyOn(beside, 'getAnimations').mockReturnValue([{} as Animation])
  await userEvent.click(name)
  await userEvent.click(beside)
  expect(onClose).not.toHaveBeenCalled()
  expect(document.activeElement, 'typing continues in the form').toBe(name)
  await userEvent.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledTimes(1)
  sliding.mockReturnValue([])
  await userEvent.click(beside)
  expect(onClose).toHaveBeenCalledTimes(2)
})

it('throws a helpful error outside a stack', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(() => render(<Spy />)).toThrow('History Stack Bag is undefined')
})
