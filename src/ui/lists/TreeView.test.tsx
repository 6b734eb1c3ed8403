import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { TreeView } from './TreeView.tsx'

const data = [
  {
    id: 'a',
    label: 'Kunden',
    children: [
      {
        id: 'a1',
        label: 'Handel',
        children: [
          { id: 'a11', label: 'Großhandel' },
          { id: 'a12', label: 'Einzelhandel' },
        ],
      },
      { id: 'a2', label: 'Industrie' },
    ],
  },
  { id: 'b', label: 'Leer', children: [] },
]
const item = (name: string) => screen.getByRole('treeitem', { name })
const checked = () => screen.getAllByRole('treeitem').map((node) => node.getAttribute('aria-checked'))

it('supports navigation and selection with the keyboard', async () => {
  const onChange = vi.fn()
  function Owner() {
    const [selected, setSelected] = useState<string[]>(['a12'])
    return (
      <TreeView
        multiple
        data={data}
        selected={selected}
        onChange={(ids) => {
          setSelected(ids as string[])
          onChange(ids)
        }}
      />
    )
  }
  render(<Owner />)
  const user = userEvent.setup()
  expect(checked()).toEqual(['mixed', 'false'])
  await user.tab()
  await user.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}')
  expect(document.activeElement).toBe(item('Großhandel'))
  await user.keyboard(' ')
  expect(onChange).toHaveBeenLastCalledWith(['a12', 'a11'])
  expect(checked()).toEqual(['mixed', 'true', 'true', 'true', 'false', 'false'])
  await user.keyboard('{ArrowLeft}{ArrowLeft}')
  expect([document.activeElement, item('Handel').getAttribute('aria-expanded')]).toEqual([item('Handel'), 'false'])
  await user.keyboard('{End}{ArrowDown}{Enter}')
  expect(onChange).toHaveBeenLastCalledWith(['a12', 'a11', 'b'])
})

it('a click on a branch only opens it if only leaves are selectable', async () => {
  const onChange = vi.fn()
  render(<TreeView data={data} selectable="leaf" selected="a2" onChange={onChange} />)
  const user = userEvent.setup()
  await user.click(item('Kunden'))
  expect(onChange).not.toHaveBeenCalled()
  expect(item('Industrie').getAttribute('aria-selected')).toBe('true')
  await user.click(item('Leer'))
  expect(onChange).toHaveBeenLastCalledWith('b')
})

it('focuses the chosen node, not a branch with only that one', () => {
  const branch = { id: 'c', label: 'Bestand', children: [{ id: 'c1', label: 'Service' }] }
  render(<TreeView data={[branch]} selectable="leaf" selected="c1" expanded={['c']} />)
  expect(item('Bestand').getAttribute('aria-selected')).toBe('false')
  expect(item('Service').tabIndex).toBe(0)
})

it('finds a node by its first letters, also in closed branches', async () => {
  const onChange = vi.fn()
  const tree = [...data, { id: 'c', label: 'Leer und neu' }]
  render(<TreeView selectable="leaf" data={tree} onChange={onChange} />)
  await userEvent.tab()
  await userEvent.keyboard('groß{Enter}')
  expect(onChange).toHaveBeenLastCalledWith('a11')
  await userEvent.keyboard('leer u{Enter}')
  expect(onChange).toHaveBeenLastCalledWith('c')
})

it('says that there is nothing to choose, but not before the answer', () => {
  const { rerender } = render(<TreeView data={[]} pending />)
  expect(screen.queryByRole('status')).toBeNull()
  rerender(<TreeView data={[]} />)
  expect(screen.getByRole('status').textContent).toBe('Nichts gefunden')
})
