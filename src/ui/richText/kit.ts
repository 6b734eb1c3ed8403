import { Jodit } from 'jodit/esm/jodit.js'
import 'jodit/esm/index.js'
import type { IControlType } from 'jodit/esm/types/index.js'
import 'jodit/esm/plugins/clipboard/clipboard.js'
import 'jodit/esm/plugins/image-properties/image-properties.js'
import 'jodit/esm/plugins/indent/indent.js'
import 'jodit/esm/plugins/justify/justify.js'
import 'jodit/esm/plugins/resize-cells/resize-cells.js'
import 'jodit/esm/plugins/resizer/resizer.js'
import 'jodit/esm/plugins/select/select.js'
import 'jodit/esm/plugins/select-cells/select-cells.js'
import 'jodit/esm/plugins/tab/tab.js'
import 'jodit/es2021/jodit.min.css'
import { Icon } from 'jodit/esm/core/ui/icon.js'
import kitPictureTools from 'jodit/esm/plugins/inline-popup/config/items/img.js'
import { language, t } from '../../i18n/texts.ts'
import { CAPTIONED, captionOf, setCaption } from './captions.ts'
import { fromClipboard } from './fromClipboard.ts'
import { safeHtml } from './safeHtml.ts'

interface Options {
  placeholder: string
  /** Hears only what somebody has changed, never how the kit writes a text. */
  onChange: (html: string) => void
  onFiles: (files: File[]) => void
  /** Somebody wants to write below a picture. */
  onCaption: (picture: HTMLElement) => void
}

/** An editor on the page. Nothing but this file knows which kit it is made of. */
export interface Editor {
  readonly id: string
  /** What is edited; the caret stands in it. */
  readonly text: HTMLElement
  getHtml: () => string
  /** As if somebody had typed it. */
  setHtml: (html: string) => void
  /** Begins with another text, which nobody has changed yet. */
  show: (html: string) => void
  /** Where the caret stands, or what is selected; the end of the text while the caret is elsewhere. */
  getPlace: () => Range
  setPlace: (place: Range) => void
  /** Replaces what is selected. */
  insert: (content: string | HTMLElement) => void
  /** Puts a table or the like below the line of the caret, and the caret into it. */
  insertBlock: (block: HTMLElement) => void
  /** Without a text it takes the caption away. */
  setCaption: (picture: HTMLElement, text: string) => void
  run: (command: string, value?: string) => void
  canUndo: () => boolean
  canRedo: () => boolean
  focus: () => void
  destroy: () => void
}

export function makeEditor(place: HTMLElement, options: Options): Editor {
  const { placeholder, onChange, onFiles, onCaption } = options
  const kit = Jodit.make(place, {
    inline: true,
    language: language(),
    placeholder,
    theme: document.documentElement.dataset.theme === 'dark' ? 'dark' : 'default',
    toolbar: false,
    // Its own would name the whole text wherever the mouse comes in.
    useNativeTooltip: true,
    statusbar: false,
    enter: 'div',
    tabIndex: 0,
    defaultFontSizePoints: 'pt',
    imageDefaultWidth: null,
    allowResizeY: false,
    popup: { img: pictureTools(onCaption) },
    // Where a blank stands before the caret, it would delete the piece before the blank; see `deletePiece`.
    delete: { disableCases: new Set(['remove-not-editable']) },
    // They rewrite texts that nobody has touched, or advertise.
    disablePlugins: ['wrap-nodes', 'dtd', 'powered-by-jodit', 'about', 'stat'],
  } as unknown as Parameters<typeof Jodit.make>[1])
  const text: HTMLElement = kit.editor
  text.role = 'textbox'
  text.ariaMultiLine = 'true'
  // The kit asks for its text a dozen times with every key: it is written out once for each change.
  const written = { html: '', tidy: '' }
  const write = () => {
    written.html = text.innerHTML
    written.tidy = tidy(written.html)
  }
  const changes = new MutationObserver(write)
  changes.observe(text, { subtree: true, childList: true, characterData: true, attributes: true })
  const read = () => {
    if (changes.takeRecords().length) write()
    return written
  }
  kit.e.on('beforeGetNativeEditorValue', () => read().html)
  kit.e.on('beforeGetValueFromEditor', () => read().tidy)
  // For each step that can be undone it would copy the whole text, to take its own helpers out of the copy.
  const snapshot = kit.history.snapshot as unknown as { __getCleanedEditorValue: (text: HTMLElement) => string }
  const copy = snapshot.__getCleanedEditorValue.bind(snapshot)
  snapshot.__getCleanedEditorValue = () =>
    /data-jodit-(temp|selection_marker)/.test(read().html) ? copy(text) : read().html
  const getHtml = () => read().tidy
  // Whichever way a picture is deleted, its caption goes with it.
  kit.e.on('change', () => {
    for (const frame of text.querySelectorAll(`.${CAPTIONED}:not(:has(img))`)) frame.remove()
  })

  const setHtml = (html: string) => {
    kit.value = protectPieces(safeHtml(html))
  }

  /** The text as it was given, how the kit writes it, and what the owner knows. */
  let known = { given: '', shown: getHtml(), told: '' }
  /** What was told and has not come back yet: while somebody types, the owner is a letter or two behind. */
  const underway = new Set<string>()
  let isShowing = false
  const tell = () => {
    if (isShowing) return
    const html = getHtml()
    const now = html === known.shown ? known.given : html
    if (now === known.told) return
    known.told = now
    underway.add(now)
    onChange(now)
  }
  kit.e.on('change', tell)
  // The kit waits for a pause in the typing; whoever saves does not.
  text.addEventListener('input', tell)

  const show = (html: string) => {
    // What came from here must not be written back: the caret would jump.
    if (html === known.told) return underway.clear()
    if (underway.has(html)) return
    isShowing = true
    setHtml(html)
    isShowing = false
    kit.history.clear()
    known = { given: html, shown: getHtml(), told: html }
  }

  const insert: Editor['insert'] = (content) =>
    kit.s.insertHTML(typeof content === 'string' ? protectPieces(safeHtml(content)) : content)
  const insertBlock = (block: HTMLElement) => {
    const caret = kit.s.range.startContainer
    const around = caret instanceof Element ? caret : caret.parentElement
    const cell = around?.closest('li, td, th')
    if (cell && text.contains(cell)) cell.append(block)
    else {
      const line = [...text.childNodes].find((node) => node.contains(caret))
      if (line) line.after(block)
      else text.append(block)
      if (line && !line.textContent && !(line as Element).querySelector?.('img, table')) line.remove()
    }
    // Somebody will write on below it.
    if (!block.nextSibling) block.after(kit.createInside.fromHTML('<div><br></div>'))
    kit.s.setCursorIn(block.querySelector('td') ?? block, true)
    kit.setEditorValue()
  }
  // An ordinary letter is the browser's to delete: it is quicker than the kit, which also stumbles over blanks.
  kit.container.addEventListener(
    'keydown',
    (event) => {
      if (deletesLetter(event)) event.stopPropagation()
    },
    true,
  )
  kit.e.on('backSpaceBeforeCases', (isBackward: boolean, caret: Text) => {
    const isDeleted = deletePiece(caret, isBackward)
    if (isDeleted) kit.s.setCursorBefore(caret)
    return isDeleted
  })
  // A click on a mark or a colleague chooses all of it, to format or to delete it.
  text.addEventListener('click', ({ target }) => {
    const piece = (target as Element).closest(PIECE)
    if (piece && text.contains(piece)) kit.s.select(piece as HTMLElement)
  })
  // Who goes on typing means to write behind it, not in its place.
  text.addEventListener('keydown', ({ key, ctrlKey, metaKey }) => {
    const piece = key.length === 1 && !ctrlKey && !metaKey && chosenPiece(text, kit.s.range)
    if (piece) kit.s.setCursorAfter(piece)
  })
  // What is pasted or dropped is as foreign as any mail.
  text.addEventListener('beforeinput', (event) => {
    const { dataTransfer } = event
    if (!dataTransfer) return
    const html = dataTransfer.getData('text/html')
    const files = [...dataTransfer.files]
    if (!html && !files.length) return
    event.preventDefault()
    const [target] = event.getTargetRanges()
    if (target) kit.s.selectRange(toRange(target))
    if (html) insert(fromClipboard(html, getComputedStyle(text).color))
    else onFiles(files)
  })

  // Escape takes away what the kit has opened, and not the form around.
  const onEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !document.querySelector('.jodit-popup, .jodit-dialog_active_true')) return
    event.stopPropagation()
    kit.e.fire('closeAllPopups')
    // Where its dialogs listen.
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
    // It would open the tools of the picture again as soon as the key is released.
    window.addEventListener('keyup', (release) => release.stopPropagation(), { capture: true, once: true })
  }
  document.addEventListener('keydown', onEscape, true)

  return {
    id: kit.id,
    text,
    getHtml,
    setHtml,
    show,
    getPlace: () => {
      if (text.contains(getSelection()!.anchorNode)) return kit.s.range.cloneRange()
      const place = document.createRange()
      const { lastElementChild: last } = text
      place.selectNodeContents(last?.matches('div, p') ? last : text)
      place.collapse(false)
      return place
    },
    setPlace: (place) => void kit.s.selectRange(place),
    insert,
    insertBlock,
    setCaption: (picture, caption) => {
      setCaption(picture, caption)
      kit.setEditorValue()
    },
    run: (command, value) => kit.execCommand(command, false, value),
    canUndo: () => kit.history.canUndo(),
    canRedo: () => kit.history.canRedo(),
    focus: () => void kit.s.focus(),
    destroy: () => {
      document.removeEventListener('keydown', onEscape, true)
      kit.destruct()
    },
  }
}

/** Whether the key deletes a letter of the text around the caret, and nothing else. */
function deletesLetter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) {
  const isBackward = key === 'Backspace'
  if ((!isBackward && key !== 'Delete') || ctrlKey || metaKey || altKey) return false
  const { isCollapsed, anchorNode, anchorOffset } = getSelection()!
  if (!isCollapsed || !(anchorNode instanceof Text) || anchorNode.length < 2) return false
  return /[^\uFEFF]/.test(anchorNode.data[isBackward ? anchorOffset - 1 : anchorOffset] ?? '')
}

/** A mark, a colleague or a picture with its caption: nobody writes into it. */
const PIECE = '[contenteditable=false]'

/** The piece that is selected, if nothing else is. */
function chosenPiece(text: HTMLElement, selected: Range) {
  if (selected.collapsed) return undefined
  const piece = [...text.querySelectorAll(PIECE)].find((one) => selected.intersectsNode(one))
  return piece?.textContent === selected.toString().replaceAll('\uFEFF', '') ? piece : undefined
}

/** The piece directly beside the caret goes as a whole, and with it the formats that are around it alone. */
function deletePiece(caret: Text, isBackward: boolean) {
  let beside: Node | null = caret
  do beside = isBackward ? beside.previousSibling : beside.nextSibling
  while (beside instanceof Text && !beside.data.replaceAll('\uFEFF', ''))
  if (!(beside instanceof Element)) return false
  const piece = beside.matches(PIECE) ? beside : beside.querySelector(PIECE)
  if (!piece || piece.textContent !== beside.textContent.replaceAll('\uFEFF', '')) return false
  beside.remove()
  return true
}

/**
 * Nobody writes into the label of a text mark or below a picture, and each goes as one piece. The stored text says
 * nothing of that.
 */
const protectPieces = (html: string) =>
  html.replace(/<span(?=[^>]+\b(textmarke|captioned)\b)/g, '<span contenteditable="false"')
const unprotectPieces = (html: string) =>
  html.replace(/<span contenteditable="false"(?=[^>]+\b(textmarke|captioned)\b)/g, '<span')

/** Without what the kit leaves in a text: marks of the caret, empty attributes, and the line of an empty text. */
const tidy = (html: string) =>
  html === '<br>' || html === '<div><br></div>'
    ? ''
    : unprotectPieces(html).replace(/\uFEFF|<span[^>]+id="jodit-selection_marker_[^>]+><\/span>| style=""/g, '')

/** What a click on a picture offers. One with a caption stands where its line does. */
const pictureTools = (onCaption: (picture: HTMLElement) => void) => (_: unknown, picture: HTMLElement) => [
  ...(kitPictureTools as IControlType[]).map(
    (tool): IControlType =>
      ['left', 'valign'].includes(tool.name!)
        ? {
            ...tool,
            isDisabled: (...state) => !!captionOf(picture) || !!tool.isDisabled?.(...state),
          }
        : tool,
  ),
  {
    name: 'caption',
    tooltip: t('EDITOR.CAPTION'),
    exec: () => {
      onCaption(picture)
    },
  },
]
Icon.set(
  'caption',
  '<svg viewBox="0 0 24 24"><path fill-rule="evenodd" d="M3 3h18v13H3zM5 5v9h14V5zM6 19h12v2H6z"/></svg>',
)

function toRange({ startContainer, startOffset, endContainer, endOffset }: StaticRange) {
  const range = document.createRange()
  range.setStart(startContainer, startOffset)
  range.setEnd(endContainer, endOffset)
  return range
}
