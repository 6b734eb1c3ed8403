import { createContext } from 'react'
import { isHtmlEmpty } from '../../lib/text.ts'

/** The unsent comments in the history of a record, as HTML. */
export interface UnsentComments {
  /** A new comment. */
  comment: string
  /** Set from the sending of the new comment until its answer. The server may have stored it. */
  unanswered?: SentComment
  /** An existing comment that the user is editing, and the stored text from which they began. */
  correction?: { id: string; text: string; from?: string | null }
}

export interface SentComment {
  /** All versions that were sent, because the user may have gone on typing. */
  texts: string[]
  /** The ids of the events that were already there. */
  known: string[]
}

/** The owner of a history stores the unsent comments, so that they survive when the history unmounts. */
export interface KeptComments {
  unsent: UnsentComments
  changeUnsent: (changes: Partial<UnsentComments>) => void
  /** Returns the current comments, also after the history has unmounted. */
  getUnsent: () => UnsentComments
}

/** A comment with only a picture is not empty. */
export const isCommentEmpty = (html: string) => isHtmlEmpty(html) && !/<img\b/i.test(html)

/** Whether a comment still contains all of an earlier version. */
export const isContinued = (earlier: string, html: string) => contentOf(html).includes(contentOf(earlier))
const contentOf = (html: string) => html.replace(/<(?!img\b)[^>]*>|&nbsp;|\s/gi, '')

export const hasUnsentComment = ({ comment, correction }: UnsentComments) => !!correction || !isCommentEmpty(comment)

export const noComments: UnsentComments = { comment: '' }
export const UnsentCommentsContext = createContext<KeptComments>({
  unsent: noComments,
  changeUnsent: () => {},
  getUnsent: () => noComments,
})
