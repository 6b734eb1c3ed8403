import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { TextEditor } from './TextEditor.tsx'

// The editor's code never arrives.
vi.mock('../richText/RichText.tsx', () => new Promise(() => {}))

it.each(['{Tab}', 'click'])(
  'keeps what is typed into an editor that the user leaves while it is loading: %s',
  async (way) => {
    // React warns about code that is still missing after a click.
    vi.spyOn(console, 'error').mockReturnValue()
    let text = 'Old'
    function Form() {
      const [value, setValue] = useState(text)
      text = value
      return (
        <form>
          <TextEditor value={value} onChange={setValue} />
          <input />
        </form>
      )
    }
    const { container } = await act(async () => render(<Form />))
    const next = screen.getByRole<HTMLInputElement>('textbox')
    await userEvent.click(container.querySelector('[aria-busy]')!)
    await userEvent.keyboard('a < b')
    await (way === 'click' ? userEvent.click(next) : userEvent.keyboard(way))
    await userEvent.keyboard('next')
    expect([text, next.value]).toEqual(['<div>a &lt; b<br><p>Old</p></div>', 'next'])
  },
)
