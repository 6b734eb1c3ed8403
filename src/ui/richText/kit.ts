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
import { Table } from 'jodit/esm/modules/table/table.js'
import kitLinkTools from 'jodit/esm/plugins/inline-popup/config/items/a.js'
import kitPictureTools from 'jodit/esm/plugins/inline-popup/config/items/img.js'
import { language, t } from '../../i18n/texts.ts'
import { parseHtml } from '../../lib/parseHtml.ts'
import { linkAddress } from '../../lib/webAddress.ts'
import { CAPTIONED, captionOf, setCaption } from './captions.ts'
import { BELOW_TEXT, markedAsHtml } from './emailHtml.ts'
import { fromClipboard, takePictures } from './fromClipboard.ts'
import { safeBody } from './safeHtml.ts'
import { hasHiddenPictures, hideWebPictures, showWebPictures, withWebPictures } from './webPictures.ts'

export interface EditorOptions {
  placeholder: string
  /** Called only for changes by the user, not when the kit reformats the text. */
  onChange: (html: string) => void
  onFiles: (files: File[]) => void
  /** Returns the current text when the editor has closed. Undefined if the user has discarded it. */
  laterText?: () => string | undefined
  /** The user wants to add a caption to a picture. */
  onCaption: (picture: HTMLElement) => void
  /** The address of the signed-in server. Its pictures are always shown. */
  baseUrl: string
  /** The addresses of other pictures that are always shown. */
  ownPictures: () => ReadonlySet<string>
  /** Whether the text contains hidden pictures from the web. */
  onHiddenPictures: (areThere: boolean) => void
}

/** An editor on the page. Only this file uses the editor library (the kit). */
export interface Editor {
  readonly id: string
  /** The editable element, which contains the caret. */
  readonly text: HTMLElement
  getHtml: () => string
  /** Replaces the text as if the user had typed it. */
  setHtml: (html: string) => void
  /** Loads another text. This does not count as a change. */
  show: (html: string) => void
  /**
   * The caret or the selection. While it is elsewhere, its last place in the text; before the first visit, the end of
   * the user's own text.
   */
  getPlace: () => Range
  setPlace: (place: Range) => void
  /** Changes single lines without moving the caret in others. */
  change: <Result>(edit: (text: HTMLElement) => Result) => Result
  /** Replaces the selection. */
  insert: (content: string | HTMLElement) => void
  /**
   * Inserts an uploaded picture at the place where the user wanted it, and returns the place behind it. The user may have
   * written on, gone elsewhere, or closed the editor. Then the picture is added to the end of their own text.
   */
  insertPicture: (picture: HTMLImageElement, place?: Range) => Range | undefined
  /** Inserts a table or a similar block below the current line and moves the caret into it. */
  insertBlock: (block: HTMLElement) => void
  /** Shows the hidden pictures from the web, or only those with certain addresses. */
  showPictures: (isWanted?: (address: string) => boolean) => void
  /** An empty text removes the caption. */
  setCaption: (picture: HTMLElement, text: string) => void
  run: (command: string, value?: string) => void
  /** The element `text` fires "history" when this changes. */
  canUndo: () => boolean
  canRedo: () => boolean
  focus: () => void
  destroy: () => void
}

export function makeEditor(place: HTMLElement, options: EditorOptions): Editor {
  const { placeholder, onChange, onFiles, laterText, onCaption, baseUrl, ownPictures, onHiddenPictures } = options
  const kit = Jodit.make(place, {
    inline: true,
    language: language(),
    placeholder,
    theme: document.documentElement.dataset.theme === 'dark' ? 'dark' : 'default',
    toolbar: false,
    // The kit's own tooltip would appear for the whole text on hover.
    useNativeTooltip: true,
    statusbar: false,
    enter: 'div',
    tabIndex: 0,
    defaultFontSizePoints: 'pt',
    imageDefaultWidth: null,
    allowResizeY: false,
    popup: { a: linkTools, img: pictureTools(onCaption) },
    // With a space before the caret, the kit would delete the protected element before the space. `deletePiece`
    // replaces this.
    delete: { disableCases: new Set(['remove-not-editable']) },
    // These plugins rewrite unchanged texts or show advertising.
    disablePlugins: ['wrap-nodes', 'dtd', 'powered-by-jodit', 'about', 'stat'],
  } as unknown as Parameters<typeof Jodit.make>[1])
  const text: HTMLElement = kit.editor
  text.role = 'textbox'
  text.ariaMultiLine = 'true'
  // The kit reads its value about twelve times per key press. It is serialised only once per change.
  const written = { html: '', tidy: '', stored: '' }
  const write = () => {
    written.html = text.innerHTML
    written.tidy = tidy(written.html)
    written.stored = withWebPictures(written.tidy)
    onHiddenPictures(hasHiddenPictures(text))
  }
  const changes = new MutationObserver(write)
  changes.observe(text, { subtree: true, childList: true, characterData: true, attributes: true })
  const read = () => {
    if (changes.takeRecords().length) write()
    return written
  }
  // The tools of links and pictures open with a tap. The kit would also open them when a finger begins to scroll there.
  kit.e.off('touchstartA touchstartImg')
  kit.e.on('beforeGetNativeEditorValue', () => read().html)
  kit.e.on('beforeGetValueFromEditor', () => read().tidy)
  // For every undo step the kit copies the whole text to remove its helper elements. This skips the copy if there are
  // none.
  const snapshot = kit.history.snapshot as unknown as { __getCleanedEditorValue: (text: HTMLElement) => string }
  const copy = snapshot.__getCleanedEditorValue.bind(snapshot)
  snapshot.__getCleanedEditorValue = () =>
    /data-jodit-(temp|selection_marker)/.test(read().html) ? copy(text) : read().html
  const getHtml = () => read().stored
  // Without a protocol, an address typed into the kit's forms would lead nowhere in a mail.
  const complete = (link: Element) => link.setAttribute('href', linkAddress(link.getAttribute('href')!))
  kit.e.on('applyLink', (_: unknown, link: Element) => complete(link))
  kit.e.on('change', () => {
    // The form for pictures has no event of its own.
    for (const link of text.querySelectorAll('a[href^="www."]')) complete(link)
    // Deleting a picture also deletes its caption.
    for (const frame of text.querySelectorAll(`.${CAPTIONED}:not(:has(img))`)) frame.remove()
  })

  const editable = (html: string) => {
    const body = safeBody(html)
    hideWebPictures(body, baseUrl, ownPictures())
    return protectPieces(body.innerHTML)
  }
  /** The last place of the caret in this text. */
  let lastPlace: Range | undefined
  const rememberPlace = () => {
    const selection = getSelection()!
    if (text.contains(selection.anchorNode)) lastPlace = selection.getRangeAt(0).cloneRange()
  }
  document.addEventListener('selectionchange', rememberPlace)
  const formerPlace = () => {
    // Replacing the text moves the remembered caret out of its line. The whole text can also be selected.
    const isLost = !lastPlace || (lastPlace.startContainer === text && lastPlace.collapsed)
    return isLost ? endOfText(text) : lastPlace!.cloneRange()
  }
  const getPlace = () => (text.contains(getSelection()!.anchorNode) ? kit.s.range.cloneRange() : formerPlace())
  let isPlacing = false
  /** Lets the program place the caret, which can also focus the text. */
  const placing = (act: () => void) => {
    isPlacing = true
    act()
    isPlacing = false
    rememberPlace()
  }
  /** The program has put the caret directly behind a sentence, where the user does not expect it. */
  let isBehindSentence = false
  const continueAt = (place: Range) => {
    kit.s.selectRange(place, false)
    isBehindSentence = place.collapsed && /(^|\D)[.,;:!?]$/.test(textBefore(place))
  }
  text.addEventListener('keydown', ({ key, ctrlKey, metaKey }) => {
    if (/^(Shift|Alt|Control|Meta|CapsLock)/.test(key)) return
    const isWord = /^[\p{L}\d]$/u.test(key) && !ctrlKey && !metaKey
    if (isBehindSentence && isWord) document.execCommand('insertText', false, ' ')
    isBehindSentence = false
  })
  // With the keyboard, browsers put the caret before the first word. This returns it to its former place. After a click,
  // the browser moves it to the pointer afterwards.
  text.addEventListener('focus', () => {
    if (isPlacing) return
    const { startContainer, startOffset } = kit.s.range
    const before = document.createRange()
    before.selectNodeContents(text)
    if (text.contains(startContainer)) before.setEnd(startContainer, startOffset)
    else before.collapse(true)
    if (!before.toString()) continueAt(formerPlace())
  })
  const setHtml = (html: string) => {
    kit.value = editable(html)
  }

  /**
   * The original text, the kit's version of it, and the last text that was reported to the caller, who may have marked
   * it as HTML.
   */
  let known = { given: '', shown: getHtml(), told: '' }
  /** Reported texts that the caller has not passed back yet: while the user types, its `value` lags behind. */
  const underway = new Set<string>()
  let isShowing = false
  const tell = () => {
    if (isShowing) return
    const html = getHtml()
    const now = html === known.shown ? known.given : html
    const told = markedAsHtml(now)
    if (told === known.told) return
    known.told = told
    underway.add(told)
    onChange(now)
  }
  kit.e.on('change', tell)
  kit.e.on('changeStack', () => text.dispatchEvent(new Event('history')))
  // The kit reports changes only after a pause in typing, which is too late for saving.
  text.addEventListener('input', tell)

  const show = (html: string) => {
    const told = markedAsHtml(html)
    // Writing a reported text back would move the caret.
    if (told === known.told) return underway.clear()
    if (underway.has(told)) return
    isShowing = true
    setHtml(html)
    isShowing = false
    // The user may already be in the text.
    if (document.activeElement === text) continueAt(endOfText(text))
    kit.history.clear()
    known = { given: html, shown: getHtml(), told }
  }

  const insert: Editor['insert'] = (content) =>
    placing(() => kit.s.insertHTML(typeof content === 'string' ? editable(content) : content))
  /** Returns what follows a block. Adds an empty line if the user could not write there. */
  const below = (block: Element) => {
    let next = block.nextSibling
    while (next instanceof Text && !next.data.trim()) next = next.nextSibling
    if (next && !(next instanceof Element && next.matches(`table, hr, ${BELOW_TEXT}`))) return next
    const line = kit.createInside.fromHTML('<div><br></div>')
    block.after(line)
    return line
  }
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
    below(block)
    placing(() => kit.s.setCursorIn(block.querySelector('td') ?? block, true))
    kit.setEditorValue()
  }
  const hasChosenCells = () => kit.getInstance<Table>(Table, kit.o).getAllSelectedCells().length > 1
  // Lets the browser delete ordinary characters: it is faster than the kit, which also has bugs with spaces. But the kit
  // empties several selected cells. Chromium then reports a caret at the start of the text.
  kit.container.addEventListener(
    'keydown',
    (event) => {
      if (deletesLetter(event) && !hasChosenCells()) event.stopPropagation()
    },
    true,
  )
  kit.e.on('backSpaceBeforeCases', (isBackward: boolean, caret: Text) => {
    const isDeleted = deletePiece(caret, isBackward)
    if (isDeleted) kit.s.setCursorBefore(caret)
    return isDeleted
  })
  // Safari would continue in the old line, although it reports the caret in the new one.
  kit.e.on('afterEnter', () => kit.s.selectRange(kit.s.range))
  // A click on a text mark or mention selects all of it, so that it can be formatted or deleted.
  text.addEventListener('click', ({ target }) => {
    isBehindSentence = false
    const piece = (target as Element).closest(PIECE)
    if (piece && text.contains(piece)) kit.s.select(piece as HTMLElement)
  })
  // Typing then continues after it instead of replacing it.
  text.addEventListener('keydown', ({ key, ctrlKey, metaKey }) => {
    const piece = key.length === 1 && !ctrlKey && !metaKey && chosenPiece(text, kit.s.range)
    if (piece) kit.s.setCursorAfter(piece)
  })
  text.addEventListener('keydown', (event) => {
    const { key, shiftKey, ctrlKey, altKey, metaKey } = event
    const way = { Tab: shiftKey ? -1 : 1, ArrowUp: -1, ArrowDown: 1 }[key]
    if (!way || ctrlKey || altKey || metaKey || (shiftKey && key !== 'Tab')) return
    const next = key === 'Tab' ? besideCell(text, kit.s.range, way) : inNextRow(text, kit.s.range, way)
    if (!next) return
    event.preventDefault()
    event.stopPropagation()
    kit.s.setCursorIn(next)
    kit.setEditorValue()
  })
  // Pasted and dropped text is as untrusted as any mail.
  text.addEventListener('beforeinput', (event) => {
    const { dataTransfer } = event
    if (!dataTransfer) return
    const html = dataTransfer.getData('text/html')
    const files = [...dataTransfer.files]
    if (!html && !files.length) return
    event.preventDefault()
    const [target] = event.getTargetRanges()
    if (target) kit.s.selectRange(toRange(target))
    if (!html) return onFiles(files)
    const { rest, pictures } = takePictures(html)
    if (pictures.length) void Promise.all(pictures).then((read) => onFiles(read.flat()))
    if (!rest) return
    const before = new Set(text.querySelectorAll('table'))
    insert(fromClipboard(rest, getComputedStyle(text).color))
    const table = lastTable(text, before)
    if (!table || !isAtEndOf(table, kit.s.range)) return
    // The user continues below the table, not in its last cell.
    const next = below(table)
    if (next instanceof HTMLBRElement) kit.s.setCursorBefore(next)
    else kit.s.setCursorIn(next, true)
    kit.setEditorValue()
  })

  // Escape closes the kit's popup and not the surrounding form.
  const onEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !document.querySelector('.jodit-popup, .jodit-dialog_active_true')) return
    event.stopPropagation()
    kit.e.fire('closeAllPopups')
    // The kit's dialogs listen on the window.
    window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
    // The kit would open the picture tools again on `keyup`.
    window.addEventListener('keyup', (release) => release.stopPropagation(), { capture: true, once: true })
  }
  document.addEventListener('keydown', onEscape, true)

  return {
    id: kit.id,
    text,
    getHtml,
    setHtml,
    show,
    getPlace,
    setPlace: (place) => {
      placing(() => kit.s.selectRange(place))
      isBehindSentence = false
    },
    change: (edit) => {
      const result = edit(text)
      kit.setEditorValue()
      return result
    },
    insert,
    insertPicture: (picture, wanted) => {
      if (kit.isDestructed) {
        const html = laterText?.()
        if (html === undefined) return undefined
        const { body } = parseHtml(html)
        endOfText(body).insertNode(picture)
        onChange(body.innerHTML)
        return undefined
      }
      // If the text was replaced meanwhile, the browser has moved the place to its start.
      const isMoved = wanted?.startContainer === text && !wanted.startOffset
      const place = wanted && !isMoved && text.contains(wanted.startContainer) ? wanted : formerPlace()
      if (document.activeElement === text && kit.s.range.compareBoundaryPoints(Range.START_TO_START, place) === 0) {
        insert(picture)
        return getPlace()
      }
      place.insertNode(picture)
      place.collapse()
      kit.setEditorValue()
      return place
    },
    insertBlock,
    showPictures: (isWanted) => {
      if (hasHiddenPictures(text)) showWebPictures(text, isWanted)
    },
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
      document.removeEventListener('selectionchange', rememberPlace)
      kit.destruct()
    },
  }
}

/** The text in front of a place in the same element. */
const textBefore = ({ startContainer: node, startOffset }: Range) =>
  node instanceof Text ? node.data.slice(0, startOffset) : (node.childNodes[startOffset - 1]?.textContent ?? '')

/** The end of the user's own text, above a signature and a quoted mail. */
function endOfText(text: HTMLElement) {
  const below = [...text.children].find((element) => element.matches(BELOW_TEXT))
  const last = below ? below.previousElementSibling : text.lastElementChild
  const place = document.createRange()
  if (last?.matches('div, p')) {
    place.selectNodeContents(last)
    // Text after the break of an empty line would start another line.
    if (last.lastChild instanceof HTMLBRElement) place.setEndBefore(last.lastChild)
  } else if (below) place.setEndBefore(below)
  else place.selectNodeContents(text)
  place.collapse(false)
  return place
}

/**
 * The next or previous cell of the table that contains the caret. After the last cell the table gets a new row, unless it
 * belongs to a signature or a quoted mail.
 */
function besideCell(text: HTMLElement, caret: Range, step: number) {
  const { cell, table } = cellAt(text, caret)
  if (!table) return undefined
  const cells = [...table.rows].flatMap((row) => [...row.cells])
  const next = cells[cells.indexOf(cell!) + step]
  if (next || step < 0) return next
  const below = text.querySelector(`:scope > :is(${BELOW_TEXT})`)
  if (below && !(below.compareDocumentPosition(table) & Node.DOCUMENT_POSITION_PRECEDING)) return undefined
  const row = cell!.parentElement!.cloneNode(true) as HTMLTableRowElement
  for (const empty of row.cells) empty.replaceChildren(document.createElement('br'))
  cell!.parentElement!.after(row)
  return row.cells[0]
}

/** The cell below or above the caret, or what follows the table. The browser would go to the cell beside it. */
function inNextRow(text: HTMLElement, caret: Range, step: number) {
  const { cell, table } = cellAt(text, caret)
  if (!table) return undefined
  const content = document.createRange()
  content.selectNodeContents(cell!)
  const line = caret.getBoundingClientRect()
  const isInside = [...content.getClientRects()].some(
    ({ top, height }) => height > 0 && line.height > 0 && (top - line.top) * step > line.height / 2,
  )
  if (isInside) return undefined
  const row = table.rows[(cell!.parentElement as HTMLTableRowElement).rowIndex + step]
  if (row) return row.cells[Math.min(cell!.cellIndex, row.cells.length - 1)]
  return step > 0 ? table.nextElementSibling : table.previousElementSibling
}

function cellAt(text: HTMLElement, { startContainer }: Range) {
  const around = startContainer instanceof Element ? startContainer : startContainer.parentElement
  const cell = around?.closest<HTMLTableCellElement>('td, th')
  const table = cell?.closest('table')
  return text.contains(table ?? null) ? { cell, table } : {}
}

/** Whether the key only deletes a character next to the caret. */
function deletesLetter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) {
  const isBackward = key === 'Backspace'
  if ((!isBackward && key !== 'Delete') || ctrlKey || metaKey || altKey) return false
  const { isCollapsed, anchorNode, anchorOffset } = getSelection()!
  if (!isCollapsed || !(anchorNode instanceof Text) || anchorNode.length < 2) return false
  return /[^\uFEFF]/.test(anchorNode.data[isBackward ? anchorOffset - 1 : anchorOffset] ?? '')
}

/** Text marks, mentions and pictures with captions. They are not editable. */
const PIECE = '[contenteditable=false]'

/** The protected element that is selected, if nothing else is. */
function chosenPiece(text: HTMLElement, selected: Range) {
  if (selected.collapsed) return undefined
  const piece = [...text.querySelectorAll(PIECE)].find((one) => selected.intersectsNode(one))
  return piece?.textContent === selected.toString().replaceAll('\uFEFF', '') ? piece : undefined
}

/** Deletes the protected element next to the caret, with all formats that only contain this element. */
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

/** The last table that is not one of the known ones. Tables inside of it do not count. */
function lastTable(text: HTMLElement, known: ReadonlySet<Element>) {
  const isNew = (table: Element | null) => !!table && !known.has(table)
  return [...text.querySelectorAll('table')]
    .filter((table) => isNew(table) && !isNew(table.parentElement!.closest('table')))
    .at(-1)
}

/** Whether the caret is in the table or directly below it. */
function isAtEndOf(table: Element, { endContainer, endOffset }: Range) {
  const between = document.createRange()
  between.setStartAfter(table)
  between.setEnd(endContainer, endOffset)
  return !between.toString().trim() && !between.cloneContents().querySelector('br, img')
}

/**
 * Makes text marks and captioned pictures read-only, so that each is deleted as a whole. The stored text does not
 * contain this attribute.
 */
const protectPieces = (html: string) =>
  html.replace(/<span(?=[^>]+\b(textmarke|captioned)\b)/g, '<span contenteditable="false"')
const unprotectPieces = (html: string) =>
  html.replace(/<span contenteditable="false"(?=[^>]+\b(textmarke|captioned)\b)/g, '<span')

/**
 * Removes what the kit leaves in a text: caret markers, empty attributes and the line of an empty text. The same
 * characters outside a tag were typed by the user.
 */
const tidy = (html: string) =>
  html === '<br>' || html === '<div><br></div>'
    ? ''
    : unprotectPieces(html).replace(
        /\uFEFF|<span[^>]+id="jodit-selection_marker_[^>]+><\/span>| style=""(?=[^<>]*>)/g,
        '',
      )

/** The tools for a clicked link. The kit's tool for files needs a server of its own. */
const linkTools = () => (kitLinkTools as (IControlType | string)[]).filter((tool) => tool !== 'file')

/** The tools for a clicked picture. A picture with a caption is aligned through its frame. */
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
