/** A mention as it is stored, in the midst of the text: "@(Anna Berg)[user:12]". */
const STORED = /@\(([^)]+)\)\[user:([^\]]+)\]/

const parse = (html: string) => new DOMParser().parseFromString(html, 'text/html').body

/** A colleague in a text: deleted as one piece, and nobody can write into it. */
export function createMentionElement({ id, text }: { id: string; text: string }) {
  const element = document.createElement('span')
  element.dataset.mention = 'user'
  element.dataset.mentionUser = id
  element.contentEditable = 'false'
  element.className = 'fr-deletable'
  element.textContent = text
  return element
}

/** A stored text with its mentions as elements. `lookup` knows who is called otherwise by now. */
export function parseStoredMentions(
  html: string,
  lookup: (user: { id: string }) => { text: string } | undefined = () => undefined,
) {
  const body = parse(html)
  const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const node = texts.currentNode as Text
    // Whoever is called like a stored mention is not looked for in his own name.
    if (node.parentElement?.closest('[data-mention]')) continue
    const [all, name, id] = STORED.exec(node.data) ?? []
    if (!all || !name || !id) continue
    const mention = node.splitText(node.data.indexOf(all))
    // The walker goes on with the rest, where the next one may stand.
    mention.splitText(all.length)
    mention.replaceWith(createMentionElement({ id, text: `@${lookup({ id })?.text ?? name}` }))
  }
  return body.innerHTML
}

/** The text as it is stored. */
export function serializeMentions(html: string) {
  const body = parse(html)
  for (const mention of body.querySelectorAll<HTMLElement>('[data-mention=user]')) {
    const name = mention.textContent.replace(/^@/, '').replace(/[\\()[\]]/g, '')
    mention.replaceWith(`@(${name})[user:${mention.dataset.mentionUser}]`)
  }
  return body.innerHTML
}

/** The "@" before the caret with what follows it. Inside a word it begins an address, not a mention. */
export function typedMention(text: HTMLElement) {
  const selection = getSelection()
  const node = selection?.anchorNode
  if (!selection?.isCollapsed || !(node instanceof Text) || !text.contains(node)) return undefined
  if (node.parentElement?.closest('[data-mention]')) return undefined
  const before = node.data.slice(0, selection.anchorOffset)
  const [, typed] = /(?:^|[\s\uFEFF])@((?:[\p{L}\p{N}][^@]*)?)$/u.exec(before) ?? []
  if (typed === undefined) return undefined
  const range = document.createRange()
  range.setStart(node, before.lastIndexOf('@'))
  range.setEnd(node, selection.anchorOffset)
  return { typed, range }
}
