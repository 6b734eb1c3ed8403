import MenuItem from '@mui/material/MenuItem'
import MenuList from '@mui/material/MenuList'
import { type FormEvent, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { linkAddress } from '../../lib/webAddress.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { LabeledInput } from '../fields/LabeledInput.tsx'
import css from './choosers.module.css'
import type { ChooserProps } from './tools.ts'

/** The first name of each entry is its label. */
const FONTS = [
  'Arial,Helvetica,sans-serif',
  "'Avant Garde',serif",
  'Brush Script MT',
  'Bookman,serif',
  'Calibri,sans-serif',
  "'Courier New',monospace",
  'Garamond,serif',
  'Georgia,serif',
  'Impact,Charcoal,sans-serif',
  'Tahoma,Geneva,sans-serif',
  "'Trebuchet MS',sans-serif",
  "'Times New Roman',Times,serif",
  'Verdana,Geneva,sans-serif',
  'Palatino,serif',
]

export const FontChooser = ({ edit }: ChooserProps) => (
  <MenuList autoFocusItem>
    {FONTS.map((font) => (
      <MenuItem key={font} style={{ fontFamily: font }} onClick={() => edit((editor) => editor.run('fontname', font))}>
        {font.split(',')[0]!.replaceAll("'", '')}
      </MenuItem>
    ))}
  </MenuList>
)

const SIZES = [8, 9, 10, 11, 12, 14, 18, 24, 30, 36, 48, 60, 72, 96]

export const SizeChooser = ({ edit }: ChooserProps) => (
  <MenuList autoFocusItem>
    {SIZES.map((size) => (
      <MenuItem key={size} onClick={() => edit((editor) => editor.run('fontsize', `${size}pt`))}>
        {size}pt
      </MenuItem>
    ))}
  </MenuList>
)

/** The list markers by their CSS names. */
const LIST_STYLES = {
  insertUnorderedList: { disc: '• • •', circle: '◦ ◦ ◦', square: '▪ ▪ ▪' },
  insertOrderedList: {
    decimal: '1. 2. 3.',
    'lower-alpha': 'a. b. c.',
    'upper-alpha': 'A. B. C.',
    'lower-roman': 'i. ii. iii.',
    'upper-roman': 'I. II. III.',
    'lower-greek': 'α. β. γ.',
  },
}

export const ListStyleChooser = ({ edit }: ChooserProps) => (
  <MenuList autoFocusItem>
    {Object.entries(LIST_STYLES).flatMap(([command, styles]) =>
      Object.entries(styles).map(([style, sample]) => (
        <MenuItem key={style} onClick={() => edit((editor) => editor.run(command, style))}>
          {sample}
        </MenuItem>
      )),
    )}
  </MenuList>
)

const COLOURS = [
  ...['#000000', '#444444', '#666666', '#999999', '#bbbbbb', '#dddddd', '#eeeeee', '#ffffff'],
  ...['#c0392b', '#e67e22', '#f1c40f', '#27ae60', '#16a085', '#2980b9', '#8e44ad', '#d6336c'],
  ...['#f5b7b1', '#fad7a0', '#fcf3a6', '#b7e4c7', '#a2e4da', '#aed6f1', '#d7bde2', '#fbc4da'],
]

const colourChooser = (command: 'forecolor' | 'background') =>
  function ColourChooser({ edit }: ChooserProps) {
    const t = useT()
    return (
      <div className={css.colours}>
        {COLOURS.map((colour) => (
          <button
            key={colour}
            type="button"
            aria-label={colour}
            style={{ background: colour }}
            onClick={() => edit((editor) => editor.run(command, colour))}
          />
        ))}
        <BaseActionButton
          className={css.none}
          title={t('EDITOR.NO_COLOUR')}
          onClick={() => edit((editor) => editor.run(command, ''))}
        />
      </div>
    )
  }
export const TextColourChooser = colourChooser('forecolor')
export const BackgroundColourChooser = colourChooser('background')

const LARGEST_TABLE = 8

export function TableChooser({ edit }: ChooserProps) {
  const [{ rows, columns }, setSize] = useState({ rows: 2, columns: 2 })
  const cells = Array.from({ length: LARGEST_TABLE ** 2 }, (_, index) => ({
    row: Math.floor(index / LARGEST_TABLE) + 1,
    column: (index % LARGEST_TABLE) + 1,
  }))
  return (
    <div className={css.table}>
      {cells.map(({ row, column }) => {
        const point = () => setSize({ rows: row, columns: column })
        return (
          <button
            key={`${row} ${column}`}
            type="button"
            aria-label={`${column} × ${row}`}
            data-in={row <= rows && column <= columns ? '' : undefined}
            onPointerEnter={point}
            onFocus={point}
            onClick={() => edit((editor) => editor.insertBlock(tableOf(row, column)))}
          />
        )
      })}
      <output>
        {columns} × {rows}
      </output>
    </div>
  )
}

/** Uses inline styles, because mail programs do not have our style sheet. */
function tableOf(rows: number, columns: number) {
  const table = document.createElement('table')
  table.style.cssText = 'border-collapse: collapse; width: 100%'
  for (let row = 0; row < rows; row++) {
    const line = table.insertRow()
    for (let column = 0; column < columns; column++) {
      const cell = line.insertCell()
      cell.style.cssText = `border: 1px solid #a1a4b1; padding: 2pt 5pt; width: ${Math.floor(100 / columns)}%`
      cell.append(document.createElement('br'))
    }
  }
  return table
}

export function LinkChooser({ edit }: ChooserProps) {
  const t = useT()
  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // The event would otherwise submit the form around the editor, too.
    event.stopPropagation()
    const address = linkAddress(String(new FormData(event.currentTarget).get('address')))
    if (!address) return
    edit((editor) => {
      const place = editor.getPlace()
      const old = linkAt(place, editor.text)
      if (old) return editor.change(() => changeAddress(old, address))
      const link = document.createElement('a')
      link.href = address
      const chosen = place.cloneContents()
      for (const inner of chosen.querySelectorAll('a')) inner.replaceWith(...inner.childNodes)
      link.append(chosen.textContent || chosen.querySelector('img') ? chosen : shown(address))
      editor.insert(link)
    })
  }
  return (
    <form className={css.form} onSubmit={submit}>
      <LabeledInput name="address" label={t('EDITOR.ADDRESS')} autoFocus autoComplete="off" />
      <BaseActionButton type="submit" title={t('COMMON.INSERT')} />
    </form>
  )
}

/** The link that contains the caret or all of the selected text. */
function linkAt(place: Range, text: HTMLElement) {
  const chosen = place.toString().replaceAll('\uFEFF', '')
  return [...text.querySelectorAll('a')].find((link) => place.intersectsNode(link) && link.textContent.includes(chosen))
}

/** A link that shows its address shows the new one, too. */
function changeAddress(link: HTMLAnchorElement, address: string) {
  if (link.textContent === shown(link.getAttribute('href') ?? '')) link.textContent = shown(address)
  link.href = address
}

const shown = (address: string) => address.replace('mailto:', '')

const EMOTICONS = [
  ...['😀', '😄', '😅', '😂', '🙂', '😉', '😊', '😍', '😎', '🤔', '😐', '😕', '😟', '😢', '😡', '😴'],
  ...['👍', '👎', '👌', '👏', '🙏', '💪', '👋', '🤝', '❤️', '⭐', '🎉', '🔥', '✅', '❌', '⚠️', '❓'],
]

export const EmoticonChooser = ({ edit }: ChooserProps) => (
  <div className={css.emoticons}>
    {EMOTICONS.map((emoticon) => (
      <button key={emoticon} type="button" onClick={() => edit((editor) => editor.insert(emoticon))}>
        {emoticon}
      </button>
    ))}
  </div>
)
