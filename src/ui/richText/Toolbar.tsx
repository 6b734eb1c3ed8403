import {
  AlignCenter,
  AlignJustify,
  AlignLeft,
  AlignRight,
  Baseline,
  Bold,
  ChevronDown,
  Code,
  Ellipsis,
  Highlighter,
  Image,
  IndentDecrease,
  IndentIncrease,
  Italic,
  Link,
  List,
  ListOrdered,
  ListTree,
  type LucideIcon,
  Redo2,
  RemoveFormatting,
  Smile,
  Strikethrough,
  Table,
  Underline,
  Undo2,
} from 'lucide-react'
import { type ComponentType, type KeyboardEvent, memo, type ReactNode, useEffect, useRef, useState } from 'react'
import { formatNumber } from '../../i18n/numbers.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { openByTyping } from '../fields/fieldEntry.ts'
import { TextEditDialog } from '../fields/TextEditDialog.tsx'
import { GrowingPopover } from '../layers/Popover.tsx'
import { useResizeObserver } from '../look/useResizeObserver.ts'
import {
  BackgroundColourChooser,
  EmoticonChooser,
  FontChooser,
  LinkChooser,
  ListStyleChooser,
  SizeChooser,
  TableChooser,
  TextColourChooser,
} from './choosers.tsx'
import { type Formats, formatsAt } from './formats.ts'
import type { Editor } from './kit.ts'
import { choosePictures, type UploadPicture } from './pictures.ts'
import css from './Toolbar.module.css'
import type { ChooserProps, EditorTool } from './tools.ts'

/** A button runs a command or opens a chooser. */
interface Button {
  title: TextKey
  Icon?: LucideIcon
  /** Shown instead of the icon: the current value at the caret. */
  value?: (formats: Formats) => string
  command?: string
  run?: () => void
  isOn?: (formats: Formats) => boolean
  isDisabled?: (formats: Formats) => boolean
  Chooser?: ComponentType<ChooserProps>
}

const history: Button[] = [
  { title: 'EDITOR.UNDO', Icon: Undo2, command: 'undo', isDisabled: ({ canUndo }) => !canUndo },
  { title: 'EDITOR.REDO', Icon: Redo2, command: 'redo', isDisabled: ({ canRedo }) => !canRedo },
]
const fonts: Button[] = [
  { title: 'EDITOR.FONT', value: ({ fontFamily }) => fontFamily, Chooser: FontChooser },
  {
    title: 'EDITOR.SIZE',
    value: ({ fontSize }) => `${formatNumber(fontSize, { minimum: 0, maximum: 1 })}pt`,
    Chooser: SizeChooser,
  },
]
const letters: Button[] = [
  { title: 'EDITOR.BOLD', Icon: Bold, command: 'bold', isOn: ({ bold }) => bold },
  { title: 'EDITOR.UNDERLINE', Icon: Underline, command: 'underline', isOn: ({ underline }) => underline },
  {
    title: 'EDITOR.STRIKE_THROUGH',
    Icon: Strikethrough,
    command: 'strikethrough',
    isOn: ({ strikeThrough }) => strikeThrough,
  },
  { title: 'EDITOR.ITALIC', Icon: Italic, command: 'italic', isOn: ({ italic }) => italic },
  { title: 'EDITOR.CLEAR_FORMATTING', Icon: RemoveFormatting, command: 'removeFormat' },
]
const colours: Button[] = [
  { title: 'EDITOR.BACKGROUND_COLOUR', Icon: Highlighter, Chooser: BackgroundColourChooser },
  { title: 'EDITOR.TEXT_COLOUR', Icon: Baseline, Chooser: TextColourChooser },
]
const lists: Button[] = [
  { title: 'EDITOR.BULLETS', Icon: List, command: 'insertUnorderedList', isOn: ({ bullets }) => bullets },
  { title: 'EDITOR.NUMBERS', Icon: ListOrdered, command: 'insertOrderedList', isOn: ({ numbers }) => numbers },
  { title: 'EDITOR.INDENT', Icon: IndentIncrease, command: 'indent' },
  { title: 'EDITOR.OUTDENT', Icon: IndentDecrease, command: 'outdent' },
]
const paragraphs: Button[] = [
  { title: 'EDITOR.ALIGN_LEFT', Icon: AlignLeft, command: 'justifyLeft', isOn: ({ align }) => align === 'left' },
  {
    title: 'EDITOR.ALIGN_CENTER',
    Icon: AlignCenter,
    command: 'justifyCenter',
    isOn: ({ align }) => align === 'center',
  },
  { title: 'EDITOR.ALIGN_RIGHT', Icon: AlignRight, command: 'justifyRight', isOn: ({ align }) => align === 'right' },
  {
    title: 'EDITOR.ALIGN_JUSTIFY',
    Icon: AlignJustify,
    command: 'justifyFull',
    isOn: ({ align }) => align === 'justify',
  },
  { title: 'EDITOR.LIST_STYLE', Icon: ListTree, Chooser: ListStyleChooser },
]

interface Group {
  /** The title of the button that opens the hidden ones. */
  rest: TextKey
  Icon?: LucideIcon
  buttons: Button[]
  /** The number of visible buttons in a wide, a medium and a narrow editor. */
  visible: [wide: number, medium: number, narrow: number]
}

interface Props {
  editor: Editor
  tools: readonly EditorTool[]
  /** Only formats and the given tools, for texts that support nothing else. */
  rtf?: boolean
  /** Only the most common formats and the given tools. */
  brief?: boolean
  uploadPicture?: UploadPicture
  /** Applies to the whole toolbar, which is a single tab stop. */
  tabIndex: number
}

/**
 * The toolbar of an editor. If there is little room, each group shows its first buttons and opens the others in a
 * popover.
 */
export const Toolbar = memo(function Toolbar({ editor, tools, rtf, brief, uploadPicture, tabIndex }: Props) {
  const t = useT()
  const bar = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  useResizeObserver(bar, ({ contentRect }) => setWidth(contentRect.width))
  const size = width >= 940 ? 0 : width >= 700 ? 1 : 2
  const formats = useFormats(editor)
  const [opened, setOpened] = useState<{ anchor: HTMLElement; place: Range; button?: Button; rest?: Button[] }>()

  const [source, setSource] = useState<string>()
  const pictures: Button[] = uploadPicture
    ? [{ title: 'EDITOR.PICTURE', Icon: Image, run: () => choosePictures(editor, uploadPicture) }]
    : []
  const insertions: Button[] = [
    { title: 'EDITOR.LINK', Icon: Link, Chooser: LinkChooser },
    ...pictures,
    { title: 'EDITOR.TABLE', Icon: Table, Chooser: TableChooser },
    { title: 'EDITOR.EMOTICONS', Icon: Smile, Chooser: EmoticonChooser },
    { title: 'EDITOR.SOURCE', Icon: Code, run: () => setSource(editor.getHtml()) },
  ]
  const all: Group[] = [
    {
      rest: 'EDITOR.MORE_TEXT',
      buttons: [...history, ...(size === 2 ? [...letters, ...fonts] : [...fonts, ...letters]), ...colours],
      visible: [11, 9, 4],
    },
    { rest: 'EDITOR.MORE_PARAGRAPH', buttons: lists, visible: [4, 2, 1] },
    { rest: 'COMMON.MORERICH_TITLE', Icon: AlignLeft, buttons: paragraphs, visible: [0, 0, 0] },
    { rest: 'EDITOR.MORE_INSERT', buttons: [...tools, ...(rtf ? [] : insertions)], visible: [12, 2, 0] },
  ]
  const few: Group[] = [
    { rest: 'EDITOR.MORE_TEXT', buttons: letters, visible: [5, 5, 5] },
    { rest: 'EDITOR.MORE_INSERT', buttons: [...tools, ...pictures], visible: [3, 3, 3] },
  ]
  const groups = brief ? few : all

  const open = (next: NonNullable<typeof opened>) => {
    // A popover returns the focus to where it was. On a button, the next space would open the popover again.
    if (bar.current!.contains(document.activeElement)) editor.setPlace(next.place)
    setOpened(next)
  }
  const close = () => setOpened(undefined)
  const press = (button: Button, anchor: HTMLElement) => {
    const place = opened?.place ?? editor.getPlace()
    if (button.Chooser) return open({ anchor: opened?.anchor ?? anchor, place, button })
    close()
    if (button.command) editor.run(button.command)
    button.run?.()
  }
  const draw = (button: Button) => {
    const { title, Icon, value, isOn, isDisabled, Chooser } = button
    return (
      <IconButtonWithTooltip
        key={title}
        icon={Icon ? <Icon size={20} strokeWidth={1.75} aria-hidden /> : <Value>{value?.(formats)}</Value>}
        tooltip={t(title)}
        className={`${css.button} ${value ? css.value : ''}`}
        disabled={isDisabled?.(formats)}
        aria-pressed={isOn?.(formats)}
        aria-haspopup={Chooser && 'dialog'}
        aria-expanded={Chooser && opened?.button === button}
        tabIndex={opened?.rest?.includes(button) ? 0 : button === groups[0]!.buttons[0] ? tabIndex : -1}
        onClick={(event) => press(button, event.currentTarget)}
      />
    )
  }
  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label={t('INPUTS.FORMAT_TOOLBAR')}
      aria-controls={editor.text.id}
      className={css.bar}
      // Keeps the focus in the editor.
      onMouseDown={(event) => event.preventDefault()}
      // Beside the buttons, a click belongs to the text. React events also arrive from the popovers.
      onClick={({ target, currentTarget }) => {
        const place = target as Element
        if (currentTarget.contains(place) && !place.closest('button')) editor.text.focus()
      }}
      onKeyDown={(event) => {
        if (!event.currentTarget.contains(event.target as Node)) return
        moveFocus(event)
        openByTyping(event, () => editor.setPlace(editor.getPlace()))
      }}
    >
      {groups.map(({ rest, Icon = Ellipsis, buttons, visible }) => {
        const hidden = buttons.slice(visible[size])
        return (
          <span key={rest} className={css.group}>
            {buttons.slice(0, visible[size]).map(draw)}
            {hidden.length > 0 && (
              <IconButtonWithTooltip
                icon={<Icon size={20} strokeWidth={1.75} aria-hidden />}
                tooltip={t(rest)}
                className={css.button}
                aria-haspopup="dialog"
                aria-expanded={opened?.rest === hidden}
                tabIndex={-1}
                onClick={({ currentTarget: anchor }) => open({ anchor, place: editor.getPlace(), rest: hidden })}
              />
            )}
          </span>
        )
      })}
      <GrowingPopover
        open={!!opened}
        anchorEl={opened?.anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        transitionDuration={0}
        onClose={close}
        slotProps={{ paper: { onKeyDown: moveInChooser } }}
      >
        {opened?.rest && <div className={css.rest}>{opened.rest.map(draw)}</div>}
        {opened?.button?.Chooser && (
          <opened.button.Chooser
            edit={(change) => {
              close()
              editor.setPlace(opened.place)
              change(editor)
            }}
          />
        )}
      </GrowingPopover>
      <TextEditDialog
        title={t('EDITOR.SOURCE')}
        value={source ?? ''}
        open={source !== undefined}
        onClose={() => setSource(undefined)}
        onConfirm={(html) => {
          setSource(undefined)
          editor.setHtml(html)
        }}
      />
    </div>
  )
})

const Value = ({ children }: { children: ReactNode }) => (
  <>
    {children}
    <ChevronDown size={14} aria-hidden />
  </>
)

/** The formats at the caret. */
function useFormats(editor: Editor) {
  const [formats, setFormats] = useState(() => formatsAt(editor))
  useEffect(() => {
    const follow = () => {
      if (!editor.text.contains(getSelection()?.focusNode ?? null)) return
      const now = formatsAt(editor)
      setFormats((before) => (isEqual(before, now) ? before : now))
    }
    document.addEventListener('selectionchange', follow)
    editor.text.addEventListener('history', follow)
    return () => {
      document.removeEventListener('selectionchange', follow)
      editor.text.removeEventListener('history', follow)
    }
  }, [editor])
  return formats
}

/** Arrow keys move between the buttons. */
function moveFocus(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key]
  if (!step) return
  const buttons = [...event.currentTarget.querySelectorAll('button')]
  const index = buttons.indexOf(document.activeElement as HTMLButtonElement)
  buttons.at((index + step) % buttons.length)?.focus()
}

/** Arrow keys move between the buttons of a chooser as they stand on the screen, and from its search field to the first. */
function moveInChooser(event: KeyboardEvent<HTMLElement>) {
  const { key, target, currentTarget, defaultPrevented } = event
  const way = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }[key]
  const isInRow = key === 'ArrowRight' || key === 'ArrowLeft'
  if (!way || defaultPrevented || (isInRow && target instanceof HTMLInputElement)) return
  const stops = [...currentTarget.querySelectorAll<HTMLElement>('input, button')].filter((one) => one.checkVisibility())
  const from = stops.indexOf(target as HTMLElement)
  const next = isInRow || from < 0 ? stops[from + way] : besideRow(stops, stops[from]!, way)
  if (!next) return
  event.preventDefault()
  next.focus()
}

/** The nearest element in the row above or below. */
function besideRow(elements: readonly HTMLElement[], from: HTMLElement, way: number) {
  const { top, left } = from.getBoundingClientRect()
  const beyond = elements.flatMap((element) => {
    const place = element.getBoundingClientRect()
    const rows = (place.top - top) * way
    return rows > 1 ? { element, rows, aside: Math.abs(place.left - left) } : []
  })
  return beyond.sort((a, b) => a.rows - b.rows || a.aside - b.aside)[0]?.element
}
