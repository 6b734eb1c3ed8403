import { parseHtml } from '../../lib/parseHtml.ts'

/** The stored form of a mention: "@(Anna Berg)[user:12]". */
const STORED = /@\(([^)]+)\)\[user:([^\]]+)\]/

/** Creates the element of a mention. It is not editable and is deleted as a whole. */
export function createMentionElement({ id, text }: { id: string; text: string }) {
  const element = document.createElement('span')
  element.dataset.mention = 'user'
  element.dataset.mentionUser = id
  element.contentEditable = 'false'
  element.className = 'fr-deletable'
  element.textContent = text
  return element
}

/** Converts stored mentions to elements. `lookup` returns the current names. */
export function parseStoredMentions(
  html: string,
  lookup: (user: { id: string }) => { text: string } | undefined = () => undefined,
) {
  const body = parseHtml(html).body
  const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const node = texts.currentNode as Text
    // A name inside a mention can look like a stored mention itself. Skip it.
    if (node.parentElement?.closest('[data-mention]')) continue
    const [all, name, id] = STORED.exec(node.data) ?? []
    if (!all || !name || !id) continue
    const mention = node.splitText(node.data.indexOf(all))
    // The tree walker continues with the remaining text, which can contain further mentions.
    mention.splitText(all.length)
    mention.replaceWith(createMentionElement({ id, text: `@${lookup({ id })?.text ?? name}` }))
  }
  return body.innerHTML
}

/** Converts the elements back to their stored form. */
export function serializeMentions(html: string) {
  const body = parseHtml(html).body
  for (const mention of body.querySelectorAll<HTMLElement>('[data-mention=user]')) {
    const name = mention.textContent.replace(/^@/, '').replace(/[\\()[\]]/g, '')
    mention.replaceWith(`@(${name})[user:${mention.dataset.mentionUser}]`)
  }
  return body.innerHTML
}

/** Returns the "@" before the caret and the text after it. Inside a word, "@" belongs to an e-mail address. */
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
